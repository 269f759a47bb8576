/**
 * Defines the stripe-connect elements and the StripeConnect global that a page expects, each
 * element showing a local page in an iframe. The page registers listeners through an element's
 * setters, then calls setConnector, which waits for the client secret, loads the frame and passes
 * its messages on to those listeners.
 */
type Listener = (event?: unknown) => void;

interface ConnectParams {
  fetchClientSecret: () => Promise<string>;
  metaOptions: { eagerClientSecretPromise: Promise<string> };
}

/** Runs in the dashboard's page in place of Stripe's script, so it uses nothing from outside itself. */
export function installConnect(): void {
  // currentScript is set only while the script first runs, so the address must be read here and
  // not in a later callback.
  const base = new URL("embedded/", (document.currentScript as HTMLScriptElement).src);
  // These setters must exist because the page may call them. What they store is never read.
  const UNUSED_SETTERS = [
    "FullTermsOfServiceUrl",
    "RecipientTermsOfServiceUrl",
    "PrivacyPolicyUrl",
    "SkipTermsOfServiceCollection",
    "CollectionOptions",
    "OnStepChange",
    "OnSectionOpen",
    "DefaultFilters",
  ];

  function setConnector(element: HTMLElement, name: string, given: Record<string, Listener>, params: ConnectParams) {
    const frame = Object.assign(document.createElement("iframe"), { title: "Stripe" });
    frame.style.cssText = "display: block; width: 100%; height: 380px; border: 0; border-radius: 8px";
    frame.addEventListener("load", () => given.OnLoaderStart?.({ elementTagName: name }));
    const show = (secret: Promise<string>) =>
      secret.then(
        (clientSecret) => {
          frame.src = new URL(`${name}/${clientSecret}`, base).href;
          element.replaceChildren(frame);
        },
        (error: unknown) => given.OnLoadError?.({ error }),
      );
    addEventListener("message", ({ source, data }) => {
      // Each element listens on the same window, so this keeps only messages from its own frame. A
      // missing source is dropped first, since contentWindow is null too while the frame is
      // detached.
      if (!source || source !== frame.contentWindow) return;
      if (data === "exit") given.OnExit?.();
      // The eager secret has been used by now, so a fresh one is fetched and the frame loaded
      // again.
      if (data === "expired") void show(params.fetchClientSecret());
    });
    void show(params.metaOptions.eagerClientSecretPromise);
  }

  for (const name of ["account-onboarding", "account-management", "payouts", "payments"])
    customElements.define(
      `stripe-connect-${name}`,
      class extends HTMLElement {
        constructor() {
          super();
          const given: Record<string, Listener> = {};
          for (const setter of ["OnLoaderStart", "OnLoadError", "OnExit", ...UNUSED_SETTERS])
            Object.assign(this, { [`set${setter}InternalOnly`]: (value: Listener) => (given[setter] = value) });
          Object.assign(this, { setConnector: (params: ConnectParams) => setConnector(this, name, given, params) });
        }
      },
    );

  const init = (params: ConnectParams) => ({ connect: params, update() {}, async logout() {} });
  Object.assign(window, { StripeConnect: { init } });
}
