/**
 * Puts two globals on the page's window: a class that shows the payment page in a frame, and a
 * function that sends the page's colours into that frame. They share nothing but the secret, which
 * the form puts in the frame's address and the theme function looks for there. The theme function
 * has to be called first, as it waits for the frame to be added.
 */
interface FormOptions {
  secretKey: string;
  returnUrl: string;
  targetElement: string;
  submitButton: { text: string };
}

/** Runs in the dashboard's page in place of the travel provider's script, so it uses nothing from outside itself. */
export function installPaymentForm(): void {
  // The browser sets currentScript only while the script first runs, so the address is read here
  // and not in handlePayment.
  const base = new URL(".", (document.currentScript as HTMLScriptElement).src);
  class PaymentForm {
    constructor(readonly options: FormOptions) {}
    handlePayment(): void {
      const { secretKey, returnUrl, targetElement, submitButton } = this.options;
      const frame = Object.assign(document.createElement("iframe"), { title: "Card payment" });
      frame.style.cssText = "display: block; width: 100%; height: 320px; border: 0; border-radius: 8px";
      frame.src = new URL(`${secretKey}?text=${encodeURIComponent(submitButton.text)}`, base).href;
      document.querySelector(targetElement)?.replaceChildren(frame);
      addEventListener("message", ({ source, data }) => {
        // A frame taken out of the page has a null contentWindow, and a message can have a null
        // source: without the first check the two would count as equal.
        if (source && source === frame.contentWindow && data === "travel-paid") location.assign(returnUrl);
      });
    }
  }
  Object.assign(window, { LiteAPIPayment: PaymentForm });
}

/** The same for the script that gives the form the page's colours. */
export function installPaymentTheme(): void {
  function applyTravelPaymentTheme(secret: string, container: HTMLElement, appearance: object): Promise<void> {
    const send = (frame: HTMLIFrameElement, resolve: () => void) =>
      frame.addEventListener("load", () => {
        frame.contentWindow?.postMessage(appearance, "*");
        resolve();
      });
    return new Promise((resolve) => {
      const watcher = new MutationObserver(() => {
        const frame = container.querySelector("iframe");
        if (!frame?.src.includes(secret)) return;
        watcher.disconnect();
        send(frame, resolve);
      });
      // Only direct children added after this call are reported, so a frame that is already in the
      // container leaves the promise waiting.
      watcher.observe(container, { childList: true });
    });
  }
  Object.assign(window, { applyTravelPaymentTheme });
}
