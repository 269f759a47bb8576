// The one door to Stripe's embedded components.
import type { IStripeConnectInitParams, StripeConnectInstance } from "@stripe/connect-js";
import { loadConnectAndInitialize } from "@stripe/connect-js/pure";
import { appConfig } from "@/kernel/config";
import { loadScript } from "@/kit/browser/load-script";

export type { StripeConnectInstance };
export {
  ConnectAccountManagement,
  ConnectAccountOnboarding,
  ConnectComponentsProvider,
  ConnectPayments,
  ConnectPayouts,
} from "@stripe/react-connect-js";

/** The library would fetch the script itself, but only from one address, and never again after a failure. */
export const loadConnectScript = (): Promise<unknown> => loadScript(appConfig.STRIPE_CONNECT_SCRIPT);

export function initializeConnect(params: Omit<IStripeConnectInitParams, "appearance">): StripeConnectInstance {
  const token = (name: string) =>
    getComputedStyle(document.documentElement).getPropertyValue(`--tw-${name}`).trim() || undefined;
  const variables = {
    colorPrimary: token("color-accent"),
    colorText: token("color-ink"),
    borderRadius: token("radius-control"),
  };
  return loadConnectAndInitialize({ ...params, appearance: { overlays: "dialog", variables } });
}

/** Stripe knows languages by these regions; any other language by its bare code. */
const REGIONAL = ["en-GB", "en-US", "es-419", "fr-CA", "pt-BR", "pt-PT", "zh-Hans", "zh-Hant"];

export const toStripeLocale = (language: string): string =>
  REGIONAL.includes(language) ? language : language.replace(/-.*/, "");
