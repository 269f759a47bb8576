/*
 * Brings Meta's browser SDK into the page and answers its global object, ready for calls. A global
 * that is already there is returned as it is; otherwise the script is awaited first and `init`
 * runs before the caller gets hold of the object.
 */
import { loadScript } from "@/kit/browser/load-script";
import { appConfig } from "./config";

const GRAPH_VERSION = "v23.0";

export interface GraphAnswer<Data = unknown> {
  id?: string;
  data?: Data;
  paging?: { next?: string; cursors?: { after?: string } };
  error?: { message: string };
}

interface MetaSdk {
  init(settings: { appId: string; version: string }): void;
  login(
    answered: (answer: { authResponse?: { accessToken: string } | null }) => void,
    options?: { scope: string },
  ): void;
  api<Data>(path: string, answered: (answer: GraphAnswer<Data>) => void): void;
  /**
   * With "post" the body takes the callback's place, and the callback moves to the end.
   */
  api<Data>(path: string, method: "post", body: object, answered: (answer: GraphAnswer<Data>) => void): void;
}

declare global {
  interface Window {
    FB?: MetaSdk;
  }
}

/** Meta's web SDK, loaded once; after a failure the next call tries again. */
export async function loadMetaSdk(): Promise<MetaSdk> {
  if (window.FB) return window.FB;
  if (!appConfig.META_APP_ID) throw new Error("No Meta app is set up for this dashboard.");
  return start(await loadScript(appConfig.META_SDK_SCRIPT));
}

function start(script: HTMLScriptElement): MetaSdk {
  // A script can load and still leave no global behind, so this is checked before `init`.
  if (!window.FB) {
    script.remove();
    throw new Error("Meta's SDK could not be loaded.");
  }
  window.FB.init({ appId: appConfig.META_APP_ID, version: GRAPH_VERSION });
  return window.FB;
}
