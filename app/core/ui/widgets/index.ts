/** What every jQuery element set can do besides the library's own. */
import './dates';
import './elements';
import './fixedColumns';
import './grid';
import './pager';
import './photos';
import './regions';
import './swipe';
import './tabs';
import './wheel';
