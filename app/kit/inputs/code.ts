interface CodeOptions {
  /** Sends a code to the person's phone. False when none is on its way; why has then been shown. */
  send: () => Promise<boolean>;
  /** Seconds until another code may be asked for. */
  pause?: number;
  /** What the button reads with this many seconds of the pause left; 0 when it can be used. */
  label?: (left: number) => string;
}

export interface CodeBox {
  /** Does what a tap on the button does. */
  ask(): Promise<void>;
  /** What was typed. When that is nothing the cursor goes there. */
  read(): string;
}

const markup = `
  <input class="form-value" id="code" inputmode="numeric" placeholder="输入验证码" autocomplete="one-time-code" enterkeyhint="done">
  <button type="button" class="btn soft small"></button>`;

const usualLabel = (left: number) => (left ? `等待(${left})` : '获取验证码');

/** Adds to a form's row a field for the code of an SMS, and the button that asks for it. */
export function createCodeBox(row: JQuery, { send, pause = 120, label = usualLabel }: CodeOptions): CodeBox {
  row.append(markup);
  const field = row.find('input');
  const button = row.find('button');
  let end = 0;

  // Whoever looks up the code in another app finds the right number when he comes back.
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
