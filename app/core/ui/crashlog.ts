import { isSecret, withoutSecrets } from '../runtime/secrets';
import { VekApi } from '../runtime/VekApi';

const folder = 'fs://log/crash/';

/** The time of a crash log as a number, from its file name: "2024-03-05-101500.log". */
const timeOf = (address: string) => Number(address.slice(folder.length).split('.')[0].replaceAll('-', '')) || 0;

function newestLog(): string | undefined {
  const logs = (device.files.list(folder) ?? []).filter((address) => address.slice(folder.length).indexOf('.log') > 0);
  return logs.sort((a, b) => timeOf(b) - timeOf(a))[0];
}

/** Sends the newest crash log that the server doesn't have yet, on Android only. The user isn't told the outcome. */
export function uploadAppLog(): void {
  if (globalThis.device?.facts.system !== 'android') return;
  const address = newestLog();
  const text = address && device.files.readNow(address);
  const config = VekApi.appConfig();
  const server = config.update_url;
  if (!text || !server) return;
  const settings = JSON.stringify(config, (key, value) => (isSecret(key) ? undefined : value));
  const { name, model, system, systemVersion } = device.facts;
  const log = [settings, `${name} ${model} ${system}${systemVersion}`, withoutSecrets(text)].join('\n\r');
  // Renames the log, so that it no longer counts as a crash log and the next start sends the one before it.
  const keep = () => device.files.rename(address, address.replace('.log', '.txt'));
  void VekApi.post(
    `${server}/ajax.php?act=set_crash`,
    { log },
    ({ data, _s_: reply = data }) => String(reply?.status) === '1' && keep(),
    null,
    null,
    'json',
  );
}
