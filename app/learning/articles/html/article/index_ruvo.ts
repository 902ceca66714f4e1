/*
 * Calls `offerSharing` once, as soon as the module loads.
 */
import { offerSharing } from '../../_shareButton';

offerSharing();
