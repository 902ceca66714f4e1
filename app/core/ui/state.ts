type DateMember = `${string}chooseDateType` | `${string}begdate` | `${string}enddate`;

/** Data that the functions of `VekApiUI` keep for the page, as members of that object. */
interface PageState {
  /** True while the page's list must not load a further page. */
  hideLoadMore: boolean;
  /** The last scroll position that `onWindowScroll` noticed. */
  scrollTop?: number;
  /** Whether the question before closing the app is open, and the name of its frame. */
  _isShowExit?: boolean;
  _exitName?: string;
  /** The page's store and company filters. */
  _d_depot_filter?: Record<string, any>;
  _d_company_filter?: Record<string, any>;
  /** The chosen type of period and its dates. A page with several periods has a prefix for each; the usual one is `_d_`. */
  [member: DateMember]: string | undefined;
}

/** Tells lists and reports that the user has chosen a tab, dates or an order. */
export const announceChoice = (): void => void document.dispatchEvent(new Event('choice'));

export const state: PageState = { hideLoadMore: true };
