import { definePage, getStorageSetting, getSystemParameter, setStorageSetting, VekApi } from 'core';
import { rowsOf } from 'kit';
import { showTitle } from '../_title';

async function getBrands(): Promise<string> {
  const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
  const { data } = await VekApi.invoke('com.kelo.app.service.stock.QueryDepotBrandService', { user_id, depot_id });
  const brands = rowsOf(data);
  return brands
    .map((brand) => VekApi.getVal(brand, 'brand_name', '1'))
    .filter(Boolean)
    .join('-');
}

/**
 * Reads a setting without showing a failure: the header keeps its text, and the page in the tab tells when there is no
 * network.
 */
const readQuietly = (code: string) => getSystemParameter(code, '', null, () => {});

/**
 * The title that the company has chosen for the header: the store's brands, the company's name, or a text of its own.
 * Undefined: the title stays as it is.
 */
async function askTitle(): Promise<string | undefined> {
  const { COMPANYNAME, SESSIONKEY } = VekApi.getLoginUser();
  const choice = SESSIONKEY ? await readQuietly('1160') : undefined;
  if (choice === undefined) return undefined;
  const company = COMPANYNAME || undefined;
  switch (VekApi.getFloatValue(choice)) {
    case 0:
      return getBrands();
    case 1:
      return company;
    case 2:
      return readQuietly('1161');
    default:
      return (await getBrands()) || company;
  }
}

export const heading = definePage({
  async setTitle() {
    // Shows the last title until the new one is known.
    showTitle(getStorageSetting('mainTitle') ?? '');
    const text = await askTitle();
    if (text === undefined) return;
    showTitle(text);
    setStorageSetting('mainTitle', text);
  },
});
