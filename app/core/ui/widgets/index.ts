/** What every jQuery element set can do besides the library's own. */
import './dates';
import './elements';
import './grid';
import './pager';
import './photos';
import './regions';
import './swipe';
import './tables';
import './tabs';
import './wheel';
