import { appConfig } from "./config";

const SDK_SCRIPT = "https://connect.facebook.net/en_US/sdk.js";
const GRAPH_VERSION = "v23.0";

export interface GraphAnswer<Data = unknown> {
  id?: string;
  data?: Data;
  paging?: { next?: string; cursors?: { after?: string } };
  error?: { message: string };
}

export interface MetaSdk {
  init(settings: { appId: string; version: string }): void;
  login(
    answered: (answer: { authResponse?: { accessToken: string } | null }) => void,
    options?: { scope: string },
  ): void;
  api<Data>(path: string, answered: (answer: GraphAnswer<Data>) => void): void;
  api<Data>(path: string, method: "post", body: object, answered: (answer: GraphAnswer<Data>) => void): void;
}

declare global {
  interface Window {
    FB?: MetaSdk;
  }
}

let loading: Promise<MetaSdk> | undefined;

/** Meta's web SDK, loaded once; after a failure the next call tries again. */
export function loadMetaSdk(): Promise<MetaSdk> {
  if (loading) return loading;
  if (window.FB) return Promise.resolve(window.FB);
  if (!appConfig.META_APP_ID) return Promise.reject(new Error("No Meta app is set up for this dashboard."));
  const script = Object.assign(document.createElement("script"), { src: SDK_SCRIPT, async: true });
  loading = new Promise((resolve, reject) => {
    const settle = () => {
      if (window.FB) {
        window.FB.init({ appId: appConfig.META_APP_ID, version: GRAPH_VERSION });
        return resolve(window.FB);
      }
      script.remove();
      loading = undefined;
      reject(new Error("Meta's SDK could not be loaded."));
    };
    script.addEventListener("load", settle);
    script.addEventListener("error", settle);
  });
  document.head.append(script);
  return loading;
}
