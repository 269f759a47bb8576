/*
 * Asks for a brand's name, legal entity and address, creates the brand and leads on to the payout
 * step. AuthForm validates the values and passes them to the write function, which saves the
 * brand, clears what was kept for sign-up, navigates, and then updates the store and the tracking.
 * The order matters: hand-over data is read into the request before it is cleared, and a failed
 * creation clears nothing.
 */
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { getSignupAttribution } from "@/kernel/acquisition/attribution";
import { trackBrandCreatedConversion } from "@/kernel/pixel";
import { FETCH_BRANDS } from "@/kernel/brands/brand-actions";
import { useDocumentTitle } from "@/kernel/document-title";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { useAppDispatch } from "@/kernel/store/store";
import { TextField } from "@/kit/form/TextField";
import { brandCreationDetailsWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { routerText } from "../page/arrival";
import { AuthLayout } from "../AuthLayout";
import { AuthLink } from "../page/AuthLink";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { guestDraftContinuePath } from "../guest-draft-service";
import { clearSignupCompletionHandoff, signupCompletionAttributes } from "../handoff/signup-completion";
import { readPostAuthNext, withPostAuthNext } from "../post-auth-next";
import { updateBrandReferral } from "../referrals/refferers";
import { clearVenueClaimHandoff, readVenueClaimHandoff } from "../welcome/venue-claim";
import { emptyBrandSetup, validateBrandSetup, type BrandSetup } from "./brand-setup";
import { BrandAddressFields } from "./BrandAddressFields";
import { createSignupBrand, useIsActivationOn } from "./signup";
import {
  brandStepPaths,
  forgetAccountProgress,
  rememberSignupBrand,
  SET_HAS_BRANDS,
  SET_HAS_TEAM_INVITATION,
  useSignupBrand,
} from "./signup-progress";
import { buildSignupSteps } from "./signup-steps";
import * as tracking from "./tracking";

/**
 * The fields carry these as data-walkthrough, which is how the walkthrough started by the page
 * finds them.
 */
const { anchors } = brandCreationDetailsWalkthrough;

function useCreateBrand(createBrandOnly: boolean) {
  const { search, state } = useLocation();
  const navigate = useNavigate();
  const dispatch = useAppDispatch();
  const { t } = useTranslation("auth");

  // showZipField only steers the form, so it is taken out before the values go to the platform.
  async function write({ showZipField: _, ...values }: BrandSetup, attempt: Attempt): Promise<void> {
    const attributes = {
      ...values,
      venueClaimHandoffToken: readVenueClaimHandoff(),
      ...getSignupAttribution({ state }),
      ...signupCompletionAttributes(),
      metaBrowserEventIdShared: true,
      metaBrowserAliasIdentityContract: tracking.metaBrowserAliasIdentityContract,
    };
    // When this rejects, nothing below runs, and the saved progress and hand-over data are still
    // there for another try.
    const brandId = String((await createSignupBrand({ data: { type: "organization", attributes } }, attempt)).data.id);

    const referral = routerText(state, "referral");
    // The brand exists by now, so a failed referral is swallowed. Throwing would report the
    // creation as failed and invite a second brand.
    if (referral) await updateBrandReferral(referral, routerText(state, "user_id"), brandId).catch(() => {});
    forgetAccountProgress();
    clearVenueClaimHandoff();
    tracking.onSignupBrandSaved();
    clearSignupCompletionHandoff();
    tracking.onSignupBrandDone();
    rememberSignupBrand(brandId);
    // The payout page shows its prompt to invite a team only while this flag is unset; one left
    // over from an earlier brand would hide it.
    dispatch(SET_HAS_TEAM_INVITATION(false));

    const draftPath = await guestDraftContinuePath(brandId);
    const { payout } = brandStepPaths(createBrandOnly);
    // A guest draft takes the place of the current query's destination. The path "/draft?id=7" is
    // sent as "next=%2Fdraft%3Fid%3D7"; the encoding keeps its own "?" and "&" from being read as
    // part of the outer query.
    const nextStep = draftPath ? `${payout}?next=${encodeURIComponent(draftPath)}` : withPostAuthNext(payout, search);
    // The back button must not offer to create the brand a second time.
    await navigate(nextStep, { replace: true, state: { brandId, createBrandOnly } });
    tracking.recordSignupBrandCreated(values.displayName, brandId);
    dispatch(SET_HAS_BRANDS(true));
    // Not awaited, so the form doesn't wait for the refreshed list.
    void FETCH_BRANDS();
    trackBrandCreatedConversion(brandId);
  }

  return useWrite({ write, failure: t("createBrandForm.failed") });
}

export function CreateBrandPage() {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  // Decides which paths the later steps use, and whether the link below the form says cancel or
  // later.
  const { createBrandOnly } = useSignupBrand();
  const isActivationOn = useIsActivationOn();
  const createBrand = useCreateBrand(createBrandOnly);
  useDocumentTitle(t("createBrand.stepCreateBrand"));
  useWalkthrough(brandCreationDetailsWalkthrough);

  // Adjusts the shared rules to the fields on screen. During the search the postcode error is
  // dropped, since no field is there to mend it. With a country chosen the shared errors stand.
  // Without one the country is reported, and the address error depends only on whether there is
  // text: "Main Street 1" leaves just the country error, while a few spaces give both.
  function validate(values: BrandSetup) {
    const errors = validateBrandSetup(values, t);
    // The postcode comes with the address from the list.
    if (!values.showZipField) return { ...errors, zip: undefined };
    if (values.countryCode) return errors;
    // An address by hand has no list to be picked from: what it lacks is its country.
    const address = values.address.trim() ? undefined : t("createBrandForm.validation.addressRequired");
    return { ...errors, address, countryCode: t("confirmInvitation.validation.invalidCountry") };
  }

  return (
    <AuthLayout
      className="sign-up-layout"
      title={t("createBrand.stepCreateBrand")}
      subtitle={t("createBrandForm.subtitle")}
      steps={buildSignupSteps(t, isActivationOn)}
      activeStep="create-your-brand"
    >
      <AuthForm draftName="new-brand" initialValues={emptyBrandSetup} validate={validate} onSubmit={createBrand}>
        <TextField
          isFirst
          required
          name="displayName"
          data-walkthrough={anchors.name}
          label={t("createBrandForm.brandName")}
          hint={t("createBrandForm.brandNameHint")}
          autoComplete="off"
        />
        <TextField
          required
          name="legalEntity"
          data-walkthrough={anchors.legalEntity}
          label={t("createBrandForm.legalEntity")}
          hint={t("createBrandForm.legalEntityHint")}
          autoComplete="organization"
        />
        <BrandAddressFields anchor={anchors.address} />
        <AuthSubmit data-walkthrough={anchors.submit}>{t("createBrandForm.submit")}</AuthSubmit>
        <AskOnLeaving />
      </AuthForm>
      <AuthLink className="tw:self-center tw:text-sm" to={readPostAuthNext(search)}>
        {t(createBrandOnly ? "common:cancel" : "createBrand.later")}
      </AuthLink>
    </AuthLayout>
  );
}
