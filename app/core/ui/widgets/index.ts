/** Adds the app's own methods to all jQuery element sets. */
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
