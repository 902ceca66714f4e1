type DateMember = `${string}chooseDateType` | `${string}begdate` | `${string}enddate`;

/** What the topics of `VekApiUI` keep for the page, as members of that object. */
interface PageState {
  /** True while no further page of the page's list is to be loaded. */
  hideLoadMore: boolean;
  /** The last position that `onWindowScroll` saw. */
  scrollTop?: number;
  /** Whether the question before leaving the app is open, and in which frame. */
  _isShowExit?: boolean;
  _exitName?: string;
  /** The page's store and company filters. */
  _d_depot_filter?: Record<string, any>;
  _d_company_filter?: Record<string, any>;
  /** The chosen date type and range, one set a prefix: `_d_` unless a page keeps several. */
  [member: DateMember]: string | undefined;
}

/** Tells lists and reports that the person has chosen a tab, dates or an order. */
export const announceChoice = (): void => void document.dispatchEvent(new Event('choice'));

export const state: PageState = { hideLoadMore: true };
