const APP_STORE_ID = import.meta.env.VITE_APP_STORE_ID ?? "1000000000";
const OWN_DOMAINS = ["kestrune"];
const QA_HOST_LABEL = "qa";

/** The name that a host is known by: "www.kestrune.example" is "kestrune". */
function domainName(labels: string[]): string {
  return labels.at(-2) ?? "";
}

/** On the product's own hosts, browsers offer its phone app; partner domains and the QA host don't. */
export function offerPhoneApp(host: string, write: (markup: string) => void): void {
  const labels = host
    .toLowerCase()
    .replace(/^www\./, "")
    .split(".");
  if (labels[0] === QA_HOST_LABEL || !OWN_DOMAINS.includes(domainName(labels))) return;
  write(`<meta name="apple-itunes-app" content="app-id=${APP_STORE_ID}"><link rel="manifest" href="/manifest.json">`);
}
