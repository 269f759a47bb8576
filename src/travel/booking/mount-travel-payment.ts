import { buildApiAddress } from "@/kernel/api/address";
import { appConfig } from "@/kernel/config";
import { loadScript } from "@/kit/browser/load-script";
import type { TravelPaymentAnswer, TravelType } from "./travel-client";

interface PaymentForm {
  handlePayment: () => unknown;
}

declare global {
  interface Window {
    /** The travel provider's form for a card. */
    LiteAPIPayment?: new (options: Record<string, unknown>) => PaymentForm;
    /** Gives that form, once it shows, the colours of the page. */
    applyTravelPaymentTheme?: (secret: string, container: HTMLElement, appearance: object) => Promise<void>;
  }
}

/** The form can't be opened. The user is told that the payment didn't start. */
const paymentUnavailable = (cause?: unknown): Error => new Error("payment_unavailable", { cause });

/** Loads a script of the provider's, once per address, and settles when what it brings is usable. */
async function loadScriptOnce(address: string, isReady: () => boolean): Promise<void> {
  if (isReady()) return;
  if (!address) throw paymentUnavailable();
  await loadScript(address, { isReady, referrerPolicy: "no-referrer" }).catch((cause: unknown) => {
    throw paymentUnavailable(cause);
  });
}

interface ExpectedPayment {
  eventId: string;
  type: TravelType;
  reference: string;
}

/**
 * Where the provider sends the payer back: always this booking's own address at the API, whatever host the answer names.
 * Anything else is refused, as the payer would end up there.
 */
export function returnAddressOf(given: unknown, { eventId, type, reference }: ExpectedPayment): string {
  const { origin } = new URL(buildApiAddress("/api/"), location.href);
  if (typeof given !== "string" || !given || !URL.canParse(given, origin)) throw paymentUnavailable();
  const { protocol, pathname, search, hash } = new URL(given, origin);
  const isPlain = ["http:", "https:"].includes(protocol) && !search && !hash && !/[?#]/.test(given);
  const isNamed = /^\d+$/.test(eventId) && /^[\da-f]{26}$/.test(reference);
  const own = `/api/event/${eventId}/travel-bookings/${type}/${reference}/payment-return`;
  if (!isPlain || !isNamed || pathname !== own) throw paymentUnavailable();
  return origin + own;
}

/** The form in the colours that the page has where it stands. */
function paymentAppearance(container: HTMLElement) {
  const style = getComputedStyle(container);
  const colour = (name: string, fallback: string) => style.getPropertyValue(`--tw-color-${name}`).trim() || fallback;
  const [ink, soft, line] = [colour("ink", "#1d2026"), colour("ink-soft", "#555a65"), colour("line-strong", "#cbc7bd")];
  const surface = colour("surface", "#ffffff");
  const field = { backgroundColor: surface, border: `1px solid ${line}`, boxShadow: "none" };
  return {
    theme: "flat",
    variables: {
      colorPrimary: colour("accent", "#2b50d6"),
      colorBackground: surface,
      colorText: ink,
      colorTextSecondary: soft,
      colorTextPlaceholder: colour("ink-faint", "#6c717d"),
      colorDanger: colour("danger", "#c23b3b"),
      fontFamily: style.fontFamily || "system-ui, sans-serif",
      borderRadius: "8px",
    },
    rules: {
      ".Input": field,
      ".AccordionItem": field,
      ".Input:focus": { borderColor: soft, boxShadow: "none" },
      ".Label": { color: soft, fontWeight: "500" },
    },
  };
}

interface Mount {
  container: HTMLElement;
  submitLabel: string;
  /** Whether this is still the attempt that the user waits for. */
  isCurrent: () => boolean;
  expected: ExpectedPayment;
  onThemed: () => void;
}

/** Opens the provider's form in the container, for the session that the API has answered. */
export async function mountTravelPayment(answer: TravelPaymentAnswer, mount: Mount): Promise<void> {
  const { container, submitLabel, isCurrent, expected, onThemed } = mount;
  const { payment, payment_environment: environment } = answer;
  const secret = payment?.sdk_secret;
  if (!secret || (environment !== "sandbox" && environment !== "live")) throw paymentUnavailable();
  const returnUrl = returnAddressOf(answer.payment_return_url, expected);

  const { TRAVEL_PAYMENT_SCRIPT, TRAVEL_PAYMENT_THEME_SCRIPT } = appConfig;
  // Without its colours the form works all the same.
  const theme = loadScriptOnce(TRAVEL_PAYMENT_THEME_SCRIPT, () => !!window.applyTravelPaymentTheme).catch(() => {});
  await Promise.all([loadScriptOnce(TRAVEL_PAYMENT_SCRIPT, () => !!window.LiteAPIPayment), theme]);
  if (!isCurrent() || !container.isConnected) return;

  container.replaceChildren();
  if (!window.LiteAPIPayment) throw paymentUnavailable();
  void window
    .applyTravelPaymentTheme?.(secret, container, paymentAppearance(container))
    .then(() => isCurrent() && onThemed())
    .catch(() => {});
  const form = new window.LiteAPIPayment({
    publicKey: environment,
    secretKey: secret,
    returnUrl,
    targetElement: `#${container.id}`,
    appearance: { theme: "flat" },
    submitButton: { text: submitLabel },
  });
  form.handlePayment();
}
