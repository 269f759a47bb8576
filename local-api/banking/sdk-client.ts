/**
 * Gives a page one global object with which it opens a session and then draws the bank's
 * components. The server sends the installing function as source text and calls it with the
 * script's own address, against which the requests are resolved. `init` has to finish before an
 * element is mounted, for it stores the session that both the check and the frames send. What
 * happens inside a component reaches the page through `emit` and the handlers set with `on`.
 */
export const BANK_SDK_PATH = "/_outside/bank/sdk/client.js";

type Emit = (event: string, data?: unknown) => void;
type Options = Record<string, string>;

/**
 * Runs in the dashboard's page in place of the bank's script, so it uses nothing from outside itself. Any component
 * but the check is the page `/_outside/bank/components/{name}?session=…`, which posts `{ event, data }` to its parent.
 */
export function installBankSdk(address: string): void {
  let session = "";

  // The step is resolved beside the script: from `/_outside/bank/sdk/client.js`, the step `code`
  // goes to `/_outside/bank/sdk/code`.
  async function ask(step: string, values: object = {}) {
    const url = new URL(`${step}?session=${session}`, address);
    const answer = await fetch(url.href, { method: "POST", body: JSON.stringify(values) });
    const body = (await answer.json()) as { message?: string; session: string; isEnrolled: boolean; token?: string };
    // The status travels on the error because the check must tell a wrong code, 422, from the
    // other refusals.
    if (!answer.ok) throw Object.assign(new Error(body.message), { status: answer.status });
    return body;
  }

  async function drawCheck(root: HTMLElement, { scaSessionCode }: Options, emit: Emit) {
    // This request is also what sends the email, so mounting the check again sends another code.
    const { isEnrolled } = await ask("code");
    const control = "box-sizing: border-box; height: 40px; border-radius: 8px; font: inherit";
    root.innerHTML = `<form style="display: grid; gap: 12px">
      <p style="margin: 0">${isEnrolled ? "" : "First set up your security check. "}We have emailed you a six-digit code.
        <a href="${new URL("/_outside/mailbox", address)}" target="_blank" style="text-decoration: underline">Open the mailbox</a></p>
      <label style="display: grid; gap: 4px; font-weight: 500">Security code<input required inputmode="numeric" autocomplete="one-time-code"
        style="${control}; width: 100%; padding: 0 12px; border: 1px solid #8a8a99; font-size: 18px; letter-spacing: 4px"></label>
      <button style="${control}; border: 0; background: #1c1b29; color: white; font-weight: 500; cursor: pointer">${isEnrolled ? "Verify" : "Set up"}</button>
    </form>`;
    const input = root.querySelector("input")!;
    root.querySelector("form")!.addEventListener("submit", (submit) => {
      submit.preventDefault();
      // A right code from a user who wasn't enrolled yet brings no token, just the end of the
      // setup; the token takes a further check. A failure of the network has no status, so it is
      // reported as `error`.
      ask("verify", { code: input.value.trim(), scaSessionCode }).then(
        ({ token }) => (token ? emit("verificationSucceed", { token }) : emit("scaSetupSucceed", {})),
        ({ status, message }) => emit(status === 422 ? "verificationFailed" : "error", { reason: message, message }),
      );
    });
    emit("ready");
    setTimeout(() => input.focus(), 50);
  }

  function drawFrame(root: HTMLElement, name: string, emit: Emit, signal: AbortSignal) {
    const src = new URL(`../components/${name}?session=${session}`, address).href;
    const frame = Object.assign(document.createElement("iframe"), { title: "The bank", src });
    frame.style.cssText = "display: block; width: 100%; height: 480px; border: 0";
    frame.addEventListener("load", () => emit("ready"), { once: true });
    // The page may hear messages from other windows, so those of this frame alone are passed on.
    // The signal removes the listener when the element is destroyed.
    addEventListener("message", ({ source, data }) => source === frame.contentWindow && emit(data.event, data.data), {
      signal,
    });
    root.append(frame);
  }

  async function createElement(name: string, options: Options = {}) {
    const root = document.createElement("div");
    const handlers = new Map<string, (data: unknown) => void>();
    const life = new AbortController();
    // Nothing is emitted once the element is destroyed, even if an answer is still on its way. An
    // event without a handler is dropped.
    const emit: Emit = (event, data) => void (life.signal.aborted || handlers.get(event)?.(data));
    return {
      on: (event: string, handler: (data: unknown) => void) => void handlers.set(event, handler),
      mount(place: HTMLElement) {
        place.append(root);
        if (name === "scaVerify") drawCheck(root, options, emit).catch((failure: unknown) => emit("error", failure));
        else drawFrame(root, name, emit, life.signal);
      },
      destroy() {
        life.abort();
        root.remove();
      },
    };
  }

  const init = async (options: Options) => void ({ session } = await ask("session", options));
  Object.assign(window, { AirwallexComponentsSDK: { init, createElement } });
}
