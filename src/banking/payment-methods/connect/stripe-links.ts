// What the addresses mean with which Stripe sends people to the dashboard.

export type ConnectSurface = "onboarding" | "manage" | "finances" | "payments";

const SURFACES = new Map<string | undefined, ConnectSurface>([
  ["account", "manage"],
  ["payouts", "finances"],
  ["balances", "finances"],
  ["payments", "payments"],
  ["documents", "onboarding"],
]);

/** The target that the link in an email names in its path; empty where it names none. */
export function stripeSurfaceFromPath(path: string): string {
  const steps = path.split("/").filter(Boolean);
  return ["managed-payment", "connect/stripe"].includes(steps.slice(0, -1).join("/")) ? steps.at(-1)! : "";
}

export const stripeSurfaceForTarget = (target: string | undefined): ConnectSurface | undefined => SURFACES.get(target);

export const isStripeAccountId = (text: string): boolean => /^acct_[A-Za-z0-9]+$/.test(text);

/** For a hosted onboarding's `stripe_connect` that is no success: its text's key below "brands:paymentMethod". */
export function stripeProblemKey(outcome: string | null | undefined): string | undefined {
  if (outcome === "cancelled") return "stripeConnectCancelledToast";
  return outcome === "failed" ? "stripeConnectFailedToast" : undefined;
}
