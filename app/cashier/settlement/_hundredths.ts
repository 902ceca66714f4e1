import { changePage } from 'core';
import type { clerks } from './_clerks';

/** These stores share a sale in hundredths of a percent, and their server takes the shares as texts. */
changePage<typeof clerks>({
  shareDecimals: () => 2,
  writeShare: (percent) => percent.toFixed(2),
});
