/*
 * Offers to invite a team to a newly created brand before the payout step. The brand comes from
 * useSignupBrand, and its name is loaded to show whom the invitations are for. Sending them and
 * skipping both lead to the same payout path with the same brand in router state; only sending
 * sets the flag that a team was invited.
 */
import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation, useNavigate } from "react-router";
import { useBrand } from "@/kernel/brands/brand-service";
import { useDocumentTitle } from "@/kernel/document-title";
import { trackPixelEvent } from "@/kernel/pixel";
import { useAppDispatch } from "@/kernel/store/store";
import { LoadState } from "@/kit/status/LoadState";
import { AuthLayout } from "../AuthLayout";
import { AuthButton } from "../AuthForm";
import { FactList } from "../FactList";
import { withPostAuthNext } from "../post-auth-next";
import { AlreadySetUp } from "./AlreadySetUp";
import { InviteTeamForm } from "./InviteTeamForm";
import { sendSignupTeamInvitations, type TeamInvitationRow } from "./signup";
import { brandStepPaths, rememberSignupBrand, SET_HAS_TEAM_INVITATION, useSignupBrand } from "./signup-progress";
import { buildTeamSteps } from "./signup-steps";
import { trackSignupStep } from "./tracking";

export function InviteTeamPage() {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  const navigate = useNavigate();
  const dispatch = useAppDispatch();
  const brand = useSignupBrand();
  // Hooks run before the redirect below, so a missing id is passed as undefined and not as the
  // text "undefined".
  const named = useBrand(brand.brandId ? String(brand.brandId) : undefined);
  const paths = brandStepPaths(brand.createBrandOnly);
  const payoutStep = withPostAuthNext(paths.payout, search);
  useDocumentTitle(t("inviteTeam.title"));

  // A rejected send stops here before anything is tracked or remembered, and the rejection goes
  // back to the form.
  async function invite(rows: TeamInvitationRow[]): Promise<void> {
    const { brandId } = brand;
    await sendSignupTeamInvitations(brandId, rows);
    trackPixelEvent("CustomerSentInvitationsSuccesfully", { brandId });
    trackSignupStep("team_invited");
    rememberSignupBrand(brandId);
    dispatch(SET_HAS_TEAM_INVITATION(true));
    // Replaces the history entry, so the back button doesn't return to invitations that were
    // already sent.
    await navigate(payoutStep, { replace: true, state: brand });
  }

  // Stands after the hooks, which React needs to run in the same order on each render.
  if (!brand.brandId) return <Navigate replace to={withPostAuthNext(paths.brand, search)} />;
  // The link to skip lies outside LoadState, so it can be used even while the brand's name is
  // loading or has failed to load.
  return (
    <AuthLayout
      className="sign-up-layout"
      title={t("newSignup.signUpAsOrganizer")}
      subtitle={
        <>
          <AlreadySetUp label="newSignup.logInHere" />
          <br />
          {t("newSignup.letsGetStarted")}
        </>
      }
      steps={buildTeamSteps(t)}
      activeStep="invite-team"
    >
      <div>
        <h2 className="tw:text-lg tw:font-semibold">{t("inviteTeam.title")}</h2>
        <p className="tw:text-ink-soft">{t("inviteTeam.description")}</p>
      </div>
      <LoadState of={named}>
        {({ displayName }) => (
          <>
            <FactList facts={[[t("organiserSetup.brand"), displayName]]} />
            <InviteTeamForm onSubmit={invite} />
          </>
        )}
      </LoadState>
      <AuthButton as={Link} replace variant="ghost" className="tw:-mt-2" to={payoutStep} state={brand}>
        {t("inviteTeam.skipStep")}
      </AuthButton>
    </AuthLayout>
  );
}
