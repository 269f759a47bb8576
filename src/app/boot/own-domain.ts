import { isKestruneHost } from "../../kernel/hosts";

const APP_STORE_ID = import.meta.env.VITE_APP_STORE_ID ?? "1000000000";

/** On the product's own hosts, browsers offer its phone app; partner domains and the QA host don't. */
export function offerPhoneApp(host: string, write: (markup: string) => void): void {
  if (!isKestruneHost(host)) return;
  write(`<meta name="apple-itunes-app" content="app-id=${APP_STORE_ID}"><link rel="manifest" href="/manifest.json">`);
}
