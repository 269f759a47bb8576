/*
 * Checks the rules behind the payments page with tables of plain inputs and expected results:
 * which providers a brand may add, what a method's row offers, which path hosted onboarding asks
 * for, and which embedded surface a link opens. Nothing is rendered or requested. Row cases go
 * through `parse` first, so they start from the attribute names of the API.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { BrandPaymentMethod, stripeConnectLinkPath } from "./payment-method-service";
import { isStripeAccountId, stripeSurfaceForTarget, stripeSurfaceFromPath } from "./connect/stripe-links";
import { paymentMethodRowActions, paymentProviderOptions } from "./method-choices";

// The order of the providers counts, since `toEqual` compares lists place by place. Either
// `country` or `countryCode` can lead to Xendit, in small or capital letters.
test.each([
  [{ country: "ph", flagIsStripeConnectEnabled: true }, ["xendit"]],
  [{ countryCode: "ID" }, ["xendit"]],
  [{ country: "uk", flagIsStripeClassicHidden: true }, []],
  [
    { flagIsStripeConnectEnabled: true, flagIsStripeConnectFullEnabled: true },
    ["stripe_embedded", "stripe", "stripe_full"],
  ],
])("a brand like %o may add %o", (brand, providers) => {
  expect(paymentProviderOptions(brand)).toEqual(providers);
});

// The columns are the attributes, whether embedding is on, the key of the leading action and the
// menu's keys in order. A missing `is_embedded` isn't the same as `false`: with embedding on, `{}`
// leads with "setup", but `false` leads with "manage". No default method here is offered "default"
// or "archive".
test.each([
  [{ is_embedded: true }, true, "setup", "manageAccount rename archive"],
  [{ is_embedded: true, is_eligible: true }, true, "view", "payments manageAccount default rename archive"],
  [{ is_embedded: true, is_eligible: true, is_default: true }, false, undefined, "rename"],
  [{}, true, "setup", "manageAccount rename archive"],
  [{ is_embedded: false }, true, "manage", "rename archive"],
  [{ can_resume_onboarding: true }, true, "setup", "manage rename archive"],
  [{ is_eligible: true, is_default: true }, true, "view", "manage finances payments manageAccount rename"],
  [{ is_eligible: true, is_default: true }, false, "view", "manage rename"],
  [{ is_embedded: false, is_eligible: true, is_default: true }, true, "view", "manage rename"],
  [{ provider: "xendit", is_eligible: true }, true, "manage", "default rename archive"],
])("a method like %o (embedding: %s) leads with %s", (attributes, isEnabled, leading, others) => {
  // The attributes are spread last, so the Xendit row can replace the provider that the others
  // share.
  const method = parse(BrandPaymentMethod, { id: 1, attributes: { provider: "stripe", ...attributes } });
  const { primary, menu } = paymentMethodRowActions(method, isEnabled);
  expect([primary?.key, menu.map(({ key }) => key).join(" ")]).toEqual([leading, others]);
});

// An option that isn't set leaves no parameter behind. The return address is encoded, so that its
// own `?` and `=` can't be read as part of the outer query.
test.each([
  [{}, "brand/7/stripe-connect-link"],
  [{ createNew: true, desktop: true }, "brand/7/stripe-connect-link?desktop=1&create_new=1"],
  [{ accountVersion: "full", returnUrl: "/a?b=1" }, "brand/7/stripe-connect-full-link?return_url=%2Fa%3Fb%3D1"],
] as const)("hosted onboarding with %o asks %s", (options, path) => {
  expect(stripeConnectLinkPath("7", options)).toBe(path);
});

// The first row shows that a slash at the end does no harm. "constructor" is a name that plain
// objects inherit, so a bare lookup in an object would find a function there instead of
// `undefined`.
test.each([
  ["/managed-payment/payouts/", "finances"],
  ["/connect/stripe/documents", "onboarding"],
  ["/connect/stripe", undefined],
  ["/managed-payment/account/payments", undefined],
  ["/managed-payment/requirements", undefined],
  ["/managed-payment/constructor", undefined],
])("the link %s opens %s", (path, surface) => {
  expect(stripeSurfaceForTarget(stripeSurfaceFromPath(path))).toBe(surface);
});

test("an account id is a prefix with letters and digits", () => {
  expect(["acct_1Ab", "acct_", "acct_a-b"].map(isStripeAccountId)).toEqual([true, false, false]);
});
