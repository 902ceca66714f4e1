interface CodeOptions {
  /** Sends a code to the user's phone. When no code was sent the result is false, and `send` has shown the reason. */
  send: () => Promise<boolean>;
  /** Seconds until the user may ask for another code. */
  pause?: number;
  /** The button's text with this many seconds of the pause left; with 0 the button can be used. */
  label?: (left: number) => string;
}

export interface CodeBox {
  /** Does the same as a tap on the button. */
  ask(): Promise<void>;
  /** The typed code. When the field is empty it gets the cursor. */
  read(): string;
}

const markup = `
  <input class="form-value" id="code" inputmode="numeric" placeholder="输入验证码" autocomplete="one-time-code" enterkeyhint="done">
  <button type="button" class="btn soft small"></button>`;

const usualLabel = (left: number) => (left ? `等待(${left})` : '获取验证码');

/** Adds to a form's row a field for the code of an SMS, and the button that sends the code. */
export function createCodeBox(row: JQuery, { send, pause = 120, label = usualLabel }: CodeOptions): CodeBox {
  row.append(markup);
  const field = row.find('input');
  const button = row.find('button');
  let end = 0;

  // The seconds are counted from the clock, so they are right when the user comes back from reading the SMS in another app.
  function show(): void {
    const left = Math.ceil((end - Date.now()) / 1000);
    button.prop('disabled', left > 0).text(label(Math.max(0, left)));
    if (left > 0) setTimeout(show, 1000);
  }

  async function ask(): Promise<void> {
    const isWaiting = () => end > Date.now();
    if (isWaiting() || !(await send()) || isWaiting()) return;
    end = Date.now() + pause * 1000;
    show();
    field.trigger('focus');
  }

  button.on('click', () => void ask());
  show();
  return {
    ask,
    read() {
      const code = String(field.val()).trim();
      if (!code) field.val('').trigger('focus');
      return code;
    },
  };
}
