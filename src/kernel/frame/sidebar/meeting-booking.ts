import { loadScript } from "@/kit/browser/load-script";
import { appConfig } from "../../config";
import type { SessionUser } from "../../session/session-user";

declare global {
  interface Window {
    ChiliPiper?: { submit(account: string, router: string, options: object): void };
  }
}

/** Loads the meeting-booking widget once; after a failure the next call tries again. */
async function loadChiliPiper(): Promise<void> {
  if (window.ChiliPiper) return;
  await loadScript(appConfig.MEETING_BOOKING_SCRIPT);
  window.dispatchEvent(new Event("ChiliPiperLoaded"));
}

/** Opens the calendar of the onboarding team; rejects when it can't be shown. */
export async function bookOnboardingCall({ email, firstName, lastName }: SessionUser): Promise<void> {
  await loadChiliPiper();
  if (!window.ChiliPiper) throw new Error("The meeting-booking widget is missing");
  const { MEETING_BOOKING_ACCOUNT: account, MEETING_BOOKING_FIELD: field } = appConfig;
  const lead = {
    PersonEmail: email,
    PersonFirstName: firstName,
    PersonLastName: lastName,
    ...(field && { [field]: "" }),
  };
  window.ChiliPiper.submit(account, "onboarding-router", { map: true, trigger: "InAppButton", lead });
}
