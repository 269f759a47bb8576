/*
 * Lists the routes for signing in, signing up, joining, resetting a password and handing over to
 * the desktop. Three builders fix the audience: forGuests takes guests, open takes everyone, and
 * step builds on open but wraps the page in withSession. Each page sits behind a function with an
 * import inside, so its code loads only when that function is called. Paths that lead to the same
 * page share one such function.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { withSession } from "@/kernel/session/withSession";
import { ENROLLMENT_PATH, RESET_PATH } from "./handoff/link-tokens";

type Page = AppRoute["page"];
/**
 * The parts of a route that a caller of forGuests or open may set beyond its path and page.
 */
type More = Pick<AppRoute, "catalogues" | "sample">;

/**
 * The texts a route gets by default. Catalogues passed by a route replace this list, so the join
 * routes spread it into theirs and end up with auth and invitations.
 */
const catalogues = ["auth"];
/**
 * Unlike open, this adds nothing to the sample, which is why /welcome/sign-in sets unlinked
 * itself.
 */
const forGuests = (path: string, page: Page, more?: More): AppRoute => ({
  path,
  page,
  catalogues,
  for: "guests",
  ...more,
});
/** These pages find out for themselves who is signed in. People come to them from an e-mail or the step before. */
const open = (path: string, page: Page, { sample, ...more }: More = {}): AppRoute => ({
  path,
  page,
  catalogues,
  for: "everyone",
  sample: { unlinked: true, ...sample },
  ...more,
});
/** For signed-in users, but outside the dashboard's frame. */
const step = (path: string, page: Page): AppRoute => open(path, async () => withSession(await page()));

/**
 * Gives the sample a value for the onboardingId in the path, 64 letters long. As open merges
 * samples, the route ends up with both unlinked and these params.
 */
const anySetup: More = { sample: { params: { onboardingId: "a".repeat(64) } } };

/**
 * Shared by /welcome/create-brand, /brand/new and /brands/new; the two functions below serve two
 * paths each.
 */
const brandStep: Page = async () => (await import("./sign-up/CreateBrandPage")).CreateBrandPage;
const teamStep: Page = async () => (await import("./sign-up/InviteTeamPage")).InviteTeamPage;
const payoutStep: Page = async () => (await import("./sign-up/PayoutModePage")).PayoutModePage;

/**
 * The join routes come from one template: the kind venue gives /join/venue, and the same kind is
 * passed to invitationJoinPageOf to get its page. A further kind needs only its name in that list,
 * provided invitationJoinPageOf accepts it.
 */
export const authRoutes: AppRoute[] = [
  forGuests("/signin", async () => (await import("./sign-in/SignInPage")).SignInPage),
  forGuests("/welcome/sign-in", async () => (await import("./sign-in/EmailSignInPage")).EmailSignInPage, {
    sample: { unlinked: true },
  }),
  open("/two-factor", async () => (await import("./two-factor/TwoFactorRoutePage")).TwoFactorRoutePage),
  open(RESET_PATH, async () => (await import("./reset/ResetPasswordPage")).ResetPasswordPage),

  open("/welcome", async () => (await import("./welcome/WelcomePage")).WelcomePage),
  forGuests("/registration", async () => (await import("./sign-up/SignupStartPage")).SignupStartPage),
  open("/welcome/create-account", async () => (await import("./sign-up/CreateAccountPage")).CreateAccountPage),
  step("/welcome/create-brand", brandStep),
  step("/welcome/invite-team", teamStep),
  step("/welcome/payout-mode", payoutStep),
  step("/brand/new", brandStep),
  step("/brands/new", brandStep),
  step("/brand/new/invite-team", teamStep),
  step("/brand/new/payout-mode", payoutStep),

  open("/invitation", async () => (await import("./invitations/ConfirmTeamInvitationPage")).ConfirmTeamInvitationPage),
  ...(["collective", "vendor", "venue"] as const).map((kind) =>
    open(`/join/${kind}`, async () => (await import("./invitations/InvitationJoinPage")).invitationJoinPageOf(kind), {
      catalogues: [...catalogues, "invitations"],
    }),
  ),
  open(
    "/organiser-setup/:onboardingId",
    async () => (await import("./organiser-setup/OrganiserSetupPage")).OrganiserSetupPage,
    anySetup,
  ),
  open(
    "/organiser-setup/:onboardingId/payout",
    async () => (await import("./organiser-setup/OrganiserSetupPayoutPage")).OrganiserSetupPayoutPage,
    anySetup,
  ),

  open(ENROLLMENT_PATH, async () => (await import("./passkeys/PasskeyEnrollmentPage")).PasskeyEnrollmentPage),
  open("/desktop-sign-in/passkey", async () => (await import("./passkeys/DesktopPasskeyPage")).DesktopPasskeyPage),
  open(
    "/desktop-sign-in/apple",
    async () => (await import("./providers/DesktopAppleSignInPage")).DesktopAppleSignInPage,
  ),
  open("/account-link/callback", async () => (await import("./referrals/ZoomResponseComponent")).ZoomResponseComponent),
];
