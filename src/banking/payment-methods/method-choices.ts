// What the payments page offers: the providers of a new method, and the actions of each one.
import type { Brand } from "@/kernel/brands/brand";
import { isEmbeddedMethod, isStripeMethod, isXenditMethod, type BrandPaymentMethod } from "./payment-method-service";

/**
 * Kept in lower case, because the brand's country is lowered before it is looked up here.
 */
const XENDIT_COUNTRIES = ["id", "ph"];

/** With the keys of their labels. */
export const PROVIDERS = {
  stripe_embedded: "providerStripeEmbedded",
  stripe: "providerStripeLegacy",
  stripe_existing: "providerStripeExisting",
  stripe_full: "providerStripeFull",
  xendit: "providerXendit",
};
export type ProviderChoice = keyof typeof PROVIDERS;

/**
 * The order of the result matters: the dialog for a new method preselects the first entry. The
 * result can be empty, and the dialog then shows a notice instead of a choice.
 */
export function paymentProviderOptions(brand: Omit<Brand, "id" | "displayName">): ProviderChoice[] {
  // Decided before any flag is read, so a brand with the country "PH" gets Xendit alone, whatever
  // its Stripe flags say. An empty `country` falls back to `countryCode`.
  if (XENDIT_COUNTRIES.includes((brand.country || brand.countryCode || "").toLowerCase())) return ["xendit"];
  // The plain "stripe" choice is offered unless its flag hides it, while the other three need a
  // flag that turns them on.
  const offered = [
    brand.flagIsStripeConnectEnabled && "stripe_embedded",
    !brand.flagIsStripeClassicHidden && "stripe",
    brand.flagIsStripeConnectExistingEnabled && "stripe_existing",
    brand.flagIsStripeConnectFullEnabled && "stripe_full",
  ] as const;
  return offered.filter((choice) => !!choice);
}

export interface PaymentMethodHandlers {
  onResumeEmbedded: (method: BrandPaymentMethod) => void;
  onResumeLegacy: (method: BrandPaymentMethod) => void;
  onViewFinances: (method: BrandPaymentMethod) => void;
  onViewPayments: (method: BrandPaymentMethod) => void;
  onManageEmbedded: (method: BrandPaymentMethod) => void;
  onViewAtProvider: (method: BrandPaymentMethod) => void;
  onManageAtProvider: (method: BrandPaymentMethod) => void;
  onMakeDefault: (method: BrandPaymentMethod) => void;
  onRename: (method: BrandPaymentMethod) => void;
  onArchive: (method: BrandPaymentMethod) => void;
}

/**
 * The key names the action and the handler says where it leads. They are separate because one key
 * can have several targets: "view" opens the finances of an embedded account but goes to the
 * provider for a hosted one.
 */
export interface MethodAction {
  key: "setup" | "view" | "manage" | "finances" | "payments" | "manageAccount" | "default" | "rename" | "archive";
  handler: keyof PaymentMethodHandlers;
  disabled?: boolean;
}

/**
 * The keys that may become a row's main button. Their order here has no effect; the order of
 * `candidates` decides.
 */
const LEADING: MethodAction["key"][] = ["setup", "view", "manage"];

/**
 * Splits a method's actions into one main button and a menu. An eligible embedded method that
 * isn't the default, with Connect enabled, gets "view" as its button, and payments, manageAccount,
 * default, rename and archive in the menu.
 */
export function paymentMethodRowActions(method: BrandPaymentMethod, stripeConnectEnabled: boolean) {
  const { isEligible, isDefault } = method;
  const isStripe = isStripeMethod(method);
  const isEmbedded = isEmbeddedMethod(method) && stripeConnectEnabled;
  // Asks `isEmbeddedMethod` rather than `isEmbedded`, so turning Connect off for the brand doesn't
  // make an embedded account pass for a hosted one.
  const isHosted = isStripe && !isEmbeddedMethod(method);
  // An embedded account needs setup until it is eligible. Any other Stripe account needs it only
  // while the server says its onboarding can be resumed, so an ineligible one that can't be
  // resumed gets no setup action.
  const needsSetup = isStripe && (isEmbedded ? !isEligible : method.canResumeOnboarding);
  // Where the server doesn't say which kind an account is, Stripe's screens are offered in both places.
  const mayBeEmbedded =
    isHosted && method.isEmbedded === null && isEligible && !method.canResumeOnboarding && stripeConnectEnabled;
  // Without an account reference, the actions that carry this flag stay visible but can't be used.
  const disabled = !method.providerAccountRef;
  // The order is that of the menu and also picks the main button. A hosted account that can be
  // resumed yields both "setup" and "manage"; setup stands first and so becomes the button.
  const candidates: (MethodAction | false)[] = [
    needsSetup && { key: "setup", handler: isEmbedded ? "onResumeEmbedded" : "onResumeLegacy" },
    !needsSetup && isEmbedded && { key: "view", handler: "onViewFinances" },
    !needsSetup && isHosted && isEligible && { key: "view", handler: "onViewAtProvider", disabled },
    isHosted && { key: "manage", handler: "onManageAtProvider", disabled },
    isXenditMethod(method) && { key: "manage", handler: "onManageAtProvider" },
    mayBeEmbedded && { key: "finances", handler: "onViewFinances", disabled },
    isEmbedded && isEligible && { key: "payments", handler: "onViewPayments" },
    isEmbedded && { key: "manageAccount", handler: "onManageEmbedded" },
    mayBeEmbedded && { key: "payments", handler: "onViewPayments", disabled },
    mayBeEmbedded && { key: "manageAccount", handler: "onManageEmbedded", disabled },
    isEligible && !isDefault && { key: "default", handler: "onMakeDefault" },
    { key: "rename", handler: "onRename" },
    !isDefault && { key: "archive", handler: "onArchive" },
  ];
  const actions = candidates.filter((action) => !!action);
  // Undefined for a method that is neither Stripe's nor Xendit's, whose actions are then all in
  // the menu.
  const primary = actions.find(({ key }) => LEADING.includes(key));
  return { primary, menu: actions.filter((action) => action !== primary) };
}
