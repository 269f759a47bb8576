import { appConfig } from "../../kernel/config";
import { isKestruneHost } from "../../kernel/hosts";

/** On the product's own hosts, browsers offer its phone app; partner domains and the QA host don't. */
export function offerPhoneApp(host: string, write: (markup: string) => void): void {
  if (!isKestruneHost(host)) return;
  const app = `<meta name="apple-itunes-app" content="app-id=${appConfig.APP_STORE_ID}">`;
  write(`${app}<link rel="manifest" href="/manifest.json">`);
}
