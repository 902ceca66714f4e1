import { VekApiUI } from 'core';
import { lineFields } from '../../../_colorLine';

// Lines of a return that bring their sizes along.
VekApiUI.defineTemplate('tmpl', { callback: lineFields });
