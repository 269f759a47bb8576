/*
 * Takes a new brand's payout details, or notes that a Stripe account was connected, and then sends
 * the user to their destination. The brand id comes from useSignupBrand; the brand and its payment
 * data are loaded and given to BrandPayoutDetailsForm, which gets finish as its submit handler. A
 * missing id redirects to the brand step, and a brand that didn't load gets a message and a retry
 * button in place of the form.
 */
import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation, useNavigate } from "react-router";
import { BrandPayoutDetailsForm } from "@/banking/BrandPayoutDetailsForm";
import { useBrandPaymentData } from "@/banking/payment-data";
import { toBrandAttributes, type PayoutDetails } from "@/banking/payout-details";
import { useBrand } from "@/kernel/brands/brand-service";
import { failureMessage } from "@/kernel/api/failures";
import { UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { trackPixelEvent } from "@/kernel/pixel";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLink } from "../page/AuthLink";
import { AuthNotice } from "../AuthNotice";
import { AuthButton } from "../AuthForm";
import { FactList } from "../FactList";
import { canAccessBrandOnboarding } from "../organiser-setup/brand-onboarding";
import { readPostAuthNext, withPostAuthNext } from "../post-auth-next";
import { usePageTitle } from "../page/usePageTitle";
import { useIsActivationOn } from "./signup";
import { brandStepPaths, SET_HAS_PAYOUT_MODE, useSignupBrand } from "./signup-progress";
import { buildSignupSteps } from "./signup-steps";
import { trackSignupStep } from "./tracking";

export function PayoutModePage() {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  const navigate = useNavigate();
  const dispatch = useAppDispatch();
  const user = useAppSelector((state) => state.auth.user);
  const isVlDomain = useAppSelector((state) => state.shared.isVlDomain);
  // The signup part of the store may be absent; the page then shows the prompt to invite a team.
  const hasInvitedTeam = useAppSelector((state) => state.signup?.hasTeamInvitation);
  const step = useSignupBrand();
  const { brandId } = step;
  // The hooks below run even without a brand, and String would turn a missing id into the text
  // "undefined".
  const id = brandId ? String(brandId) : undefined;
  const brand = useBrand(id);
  const paymentData = useBrandPaymentData(id);
  const isActivationOn = useIsActivationOn();
  const paths = brandStepPaths(step.createBrandOnly);
  // The second path depends on the user: the brand's onboarding for those who may open it, the
  // start page for others. It is used only past the redirect for a missing id.
  const destination = readPostAuthNext(search, canAccessBrandOnboarding(user) ? `/brand/${brandId}/onboarding` : "/");
  usePageTitle(t("payoutModePage.pageTitle"));

  // A connected Stripe account needs no saving here. Otherwise the details are saved first, and a
  // save without any account number moves the user on with a warning but doesn't count as a
  // finished step: no event is tracked and the payout flag stays as it was.
  async function finish(values: PayoutDetails, isStripeConnected: boolean): Promise<void> {
    if (!isStripeConnected) {
      // Awaited before anything else, so a failed save rejects with no toast, tracking or
      // navigation.
      await UPDATE_BRAND(String(brandId), toBrandAttributes(values));
      const { accountNumber, iban, clabe } = values;
      // Spaces count as blank: an account number of "  " with no IBAN or CLABE gives the warning,
      // while one filled number out of the three is enough to go on.
      if (![accountNumber, iban, clabe].some((number) => number?.trim())) {
        showToast(t("payoutModePage.noAccountYet"), "warning");
        return navigate(destination);
      }
    }
    // Reached with a connected Stripe account or with at least one number saved, and the two cases
    // are tracked under different names.
    const pixelEvent = isStripeConnected
      ? "CustomerConnectedStripeAccountSuccesfully"
      : "CustomerUpdatedPaymentDetailsSuccesfully";
    trackPixelEvent(pixelEvent, { brandId });
    trackSignupStep(isStripeConnected ? "payout_account_connected" : "payout_details_saved");
    dispatch(SET_HAS_PAYOUT_MODE(true));
    await navigate(destination);
  }

  // Comes before the loading test, since without an id there is no brand to wait for.
  if (!id) return <Navigate replace to={withPostAuthNext(paths.brand, search)} />;
  // Payment data holds up the page only until it has been fetched once. The form can fetch it
  // again itself, and showing the loader then would unmount the form and lose what was typed.
  if (brand.isLoading || (paymentData.isLoading && !paymentData.isFetched)) return <PreLoader />;
  // The link at the bottom goes to the start page when the brand didn't load, because the
  // destination may be that brand's own onboarding page. The button for inviting a team passes
  // step along in router state, so the team page can work on the same brand.
  return (
    <AuthLayout
      className="sign-up-layout"
      title={t("payoutModePage.title")}
      subtitle={
        <>
          {t("payoutModePage.subtitleLine1")}
          <br />
          {t("payoutModePage.subtitleLine2")}
        </>
      }
      steps={buildSignupSteps(t, isActivationOn)}
      activeStep="payout-mode"
    >
      {brand.data ? (
        <>
          <FactList facts={[[t("organiserSetup.brand"), brand.data.displayName]]} />
          {hasInvitedTeam ? (
            <AuthNotice>{t("payoutModePage.teamInvited")}</AuthNotice>
          ) : (
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2 tw:rounded-control tw:bg-canvas tw:px-3.5 tw:py-2.5">
              <Icon name="team" size={18} className="tw:text-ink-soft" />
              <p className="tw:min-w-0 tw:flex-1 tw:basis-40 tw:text-sm tw:wrap-anywhere">
                {t("payoutModePage.teamPrompt", { brand: brand.data.displayName })}
              </p>
              <Button as={Link} size="sm" variant="tertiary" to={withPostAuthNext(paths.team, search)} state={step}>
                {t("inviteTeam.steps.teamFull")}
              </Button>
            </div>
          )}
          <BrandPayoutDetailsForm
            brand={brand.data}
            isVlDomain={isVlDomain}
            brandPaymentData={paymentData.data}
            fetchPaymentData={paymentData.refetch}
            onSubmit={finish}
          />
        </>
      ) : (
        <>
          <AuthLayoutWarning>{failureMessage(brand.error)}</AuthLayoutWarning>
          <AuthButton onClick={() => void brand.refetch()}>{t("common:tryAgain")}</AuthButton>
        </>
      )}
      <AuthLink className="tw:self-center tw:text-sm" to={brand.data ? destination : "/"}>
        {t("createBrand.later")}
      </AuthLink>
    </AuthLayout>
  );
}
