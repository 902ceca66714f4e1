import { $, createRows, definePage, doRelogWork, loadImageUrl, VekApi, VekApiUI, type AppConfig, type LoginUser } from 'core';
import { isOn } from '../../_params';

/** An account that was used to log in on this phone. */
interface Account {
  usercode: string;
  sex: string;
  photo: string;
}

const { params, window: wName, frame: fName } = device.page;
const isSwitch = isOn(params.relog);

/** The accounts, beginning with the one that was used last. */
let accounts: Account[] = [];
let isBusy = false;

/** Waits until the login has been reported to the server, which this page does a moment later, or until that takes too long. */
const reported = () =>
  new Promise<void>((resolve) => {
    VekApi.onResult((_, { method }) => method.endsWith('.MobileUsersInsertService') && resolve());
    setTimeout(resolve, 3000);
  });

export const page = definePage({
  async ready({ appname, version, privacy_url }: AppConfig) {
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ bindInput: false });
    VekApiUI.bindInput('.form-value');
    VekApiUI.addEventCallback('closeLoginWin', () => device.windows.close());
    $('#appname').text(appname ?? '');
    $('#version').text(version || '内部开发');
    $('#exit').toggleClass('dn', !isSwitch);
    $('#privacy').toggleClass('dn', !privacy_url);
    const user = VekApi.getLoginUser();
    page.showPhoto({ photo: user.USERPHOTO, sex: user.USER_SEX });
    // Usually the same user logs in again because the session has ended.
    if (!isSwitch) $('#usercode').val(user._usercode ?? '');
    VekApiUI.sendEvent('loginWinShow', {}, wName, fName);
    await page.initAccounts(user);
  },

  async initAccounts(user: LoginUser) {
    const kept = VekApi.getJson(VekApi.storage('codeList'));
    accounts = Array.isArray(kept) ? kept : [];
    if (await VekApi.getPassword()) page.saveUserCode(user._usercode!, user, 'last');
    page.renderCodeHtml();
  },

  /** Shows the user's photo, or a placeholder if nobody is logged in: the address of the file server is then unknown. */
  showPhoto({ photo, sex }: Partial<Account>) {
    const loadsrc = VekApi.getLoginUser().SESSIONKEY ? photo : '';
    loadImageUrl($('#photo').attr({ isload: '0', loadsrc: loadsrc ?? '', sex: sex ?? '' }));
  },

  /** The enter key moves from the account to the password, and after the password logs in. */
  onLogInputKeyUp(this: HTMLElement) {
    if (this.id === 'usercode' && $('#usercode').val() && !$('#password').val()) $('#password').trigger('focus');
    else page.login_btn_click();
  },

  showPassword(_: unknown, button: HTMLElement) {
    const isShown = $(button).toggleClass('icon-eye icon-eye-off').hasClass('icon-eye');
    $('#password').attr('type', isShown ? 'text' : 'password');
  },

  login_btn_click() {
    void page.login(String($('#usercode').val()).trim(), String($('#password').val()));
  },

  async login(usercode: string, password: string) {
    if (isBusy) return;
    if (!usercode || !password) {
      void VekApiUI.showToast('请输入用户名和密码!', 1000);
      $(usercode ? '#password' : '#usercode')
        .val('')
        .trigger('focus');
      return;
    }
    isBusy = true;
    $('#login').addClass('loading');
    const before = VekApi.getLoginUser();
    const { data, msg } = await VekApi.login(usercode, password);
    if (data?.SESSIONKEY) return page.enter(data, before, password);
    isBusy = false;
    $('#login').removeClass('loading');
    void VekApiUI.showToast(msg || '登录验证失败');
  },

  async enter(user: LoginUser, before: LoginUser, password: string) {
    const usercode = user._usercode!;
    page.saveUserCode(usercode, user, 'first');
    // `doRelogWork` removes the data and the kept password of the user who is stored, so the former user must be stored
    // at this moment.
    VekApi.getLoginUser(before);
    const forgotten = doRelogWork();
    // The new user is stored at once. A page that started without a user would send requests without a store.
    VekApi.getLoginUser(user);
    await forgotten;
    await VekApi.keepPassword(usercode, password);

    void VekApiUI.showToast('登录成功', null, 3000, 'bottom', true);
    VekApiUI.sendEvent('onLogin', user);
    await reported();
    page.leave((['USERID', 'DEPARTID'] as const).every((key) => String(user[key]) === String(before[key])));
  },

  /** Closes the login window. If another user or another store was chosen, the windows above the main window are closed too. */
  leave(isSame: boolean) {
    const names = device.windows.names();
    const main = names.indexOf('index');
    if (main >= 0 && !isSame) names.slice(main + 1, names.indexOf(wName)).forEach(device.windows.close);
    device.windows.close();
  },

  saveUserCode(usercode: string, { USER_SEX, USERPHOTO }: LoginUser, position: 'first' | 'last') {
    const others = accounts.filter((account) => account.usercode !== usercode);
    const account = { usercode, sex: USER_SEX ?? '', photo: USERPHOTO ?? '' };
    accounts = position === 'first' ? [account, ...others] : [...others, account];
    VekApi.storage('codeList', JSON.stringify(accounts));
  },

  renderCodeHtml() {
    const isKnown = VekApi.getLoginUser().SESSIONKEY;
    $('#history').toggleClass('dn', !accounts.length);
    $('#accounts')
      .empty()
      .append(createRows(VekApiUI.getTemplateByID('account'), accounts, ({ photo }) => ({ photo: isKnown ? photo : '' })));
    loadImageUrl('#accounts');
  },

  showCode() {
    $('#accounts').toggleClass('dn', !$('#history').toggleClass('dw').hasClass('dw'));
  },

  chooseCode(account: Account) {
    page.showCode();
    page.showPhoto(account);
    $('#usercode').val(account.usercode);
    $('#password').val('').trigger('focus');
  },

  deleteCode({ usercode }: Account) {
    accounts = accounts.filter((account) => account.usercode !== usercode);
    VekApi.storage('codeList', JSON.stringify(accounts));
    page.renderCodeHtml();
    if (!accounts.length) page.showCode();
  },

  forgetPass() {
    VekApiUI.openWindow('base', 'forgetpass', { title: '忘记密码', content: 'html/login/forget_pass' });
  },

  enterCode() {
    VekApiUI.openWindow('base', 'enterCode', { title: '输入邀请码', content: 'html/login/enter_code' });
  },

  checkPrivacyPolicy() {
    VekApiUI.openWindow('base', 'privacy_policy', {
      title: '隐私政策',
      content: VekApi.appConfig().privacy_url,
      hideCloseText: true,
      showShare: false,
    });
  },

  exit() {
    return VekApiUI.exit(null, () => {
      void page.signOut();
      return false;
    });
  },

  async signOut() {
    await doRelogWork();
    await VekApiUI.showToast('注销成功', 1500);
    device.app.close();
  },
});
