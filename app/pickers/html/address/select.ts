import { $, definePage, getLocation, VekApiUI } from 'core';
import { covered } from 'kit';
import { answersAs, answerWindow } from '../../_opener';

const { params } = device.page;
answersAs('onAddressSelected');

type Place = NonNullable<Awaited<ReturnType<typeof getLocation>>>;

interface Address {
  province: string;
  city: string;
  district: string;
  /** The region as one text. */
  addressShort: string;
  address: string;
  street?: string;
  streetName?: string;
  streetNumber?: string;
}

let address: Partial<Address> = {};
let place: Place | undefined;

/** Asks for an address: a region from the wheels or the place where the phone is, and a street. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#streetRow').toggleClass('dn', String(params.street) !== '1');
    void page.chooseRegion();
  },

  async chooseRegion() {
    const region = await $('#region').showAddressSelect();
    if (region) page.take(region);
  },

  async locate() {
    place ??= await covered(getLocation());
    if (!place) return;
    const { province, city, district, streetName, streetNumber } = place;
    $('#place').text(`当前位置：${place.address}`);
    $('#region').data({ province, city, district });
    // A municipality is also its own province, but is named only once.
    const addressShort = [...new Set([province, city, district])].join('');
    page.take({ province, city, district, streetName, streetNumber, address: place.address, addressShort });
  },

  /** Takes another region. The former street goes, because it lies in the former region. */
  take(chosen: Address) {
    const street = (chosen.streetName ?? '') + (chosen.streetNumber ?? '');
    address = { ...address, ...chosen, street };
    $('#region').text(chosen.addressShort || chosen.address);
    $('#street').val(street);
  },

  /** Called by the header's button. Sends the address to the page that has asked for it. */
  onRightBtnClick() {
    const street = String($('#street').val()).trim();
    answerWindow(street || address.street ? { ...address, street } : address, { wName: params.wName, fName: params.fName });
  },
});
