import type { SiteDomain } from "../sites/site-records";

/** How far a brand's own domain has come on its way to HTTPS; nothing where the platform doesn't set that up. */
export function customDomainHttpsStep({ isCustom, https }: Pick<SiteDomain, "isCustom" | "https">) {
  if (!isCustom || !https) return null;
  const { secure, routingPending, state, recordsReady } = https;
  if (secure) return "secure";
  if (routingPending) return "almostDone";
  if (state === "failed") return "failed";
  if (state === "active" || state === "issuing") return "securing";
  if (state === "removing" || state === "removed") return "removing";
  if (state === "validating") return "checking";
  return state !== null && !recordsReady ? "preparing" : "waiting";
}
export type HttpsStep = NonNullable<ReturnType<typeof customDomainHttpsStep>>;
