/*
 * Leads the user through the financial profile in one form that spans the steps. Continuing
 * validates the current step, saves the whole profile and moves on; the review step first checks
 * all steps again, then saves and, if the profile is for the bank, submits the saved revision with
 * the consent. Completeness, problems and the starting step are all derived from the form's values
 * and the requirements that fit them. Moving by the stepper or the back button saves nothing, but
 * the values stay in the form.
 */
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import type { Version } from "@/kernel/api/record";
import type { Brand } from "@/kernel/brands/brand";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import type { Submission } from "@/kernel/form/useFormState";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { bankingKeys } from "../banking-keys";
import { isConsentComplete, type ConsentDraft } from "./consent";
import { bankCountryCode } from "../currencies";
import { UploadContext } from "./document-fields";
import type { Problems } from "./document-rules";
import type { Application, FinancialProfileResponse } from "./profile";
import { applicationOf, newApplication, toSavedForm, valuesOf, type ProfileValues } from "./profile-edits";
import { profileKey, saveApplication, submitApplication, uploadDocument } from "./profile-service";
import { mapProfileValidationMessage, offeredRequirements, requirementsFor } from "./profile-status";
import { ProfileProgress } from "./ProfileProgress";
import { isProfileStepComplete, PROFILE_STEPS, profileStepMessage, stepProblems, type ProfileStep } from "./step-rules";
import { ActivityStep } from "./steps/ActivityStep";
import { BusinessStep } from "./steps/BusinessStep";
import { DocumentsStep } from "./steps/DocumentsStep";
import { PeopleStep } from "./steps/PeopleStep";
import { ProfileReviewStep } from "./steps/ProfileReviewStep";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * The form body for each step. A new step needs an entry here, since the current one is looked up
 * by its name at render.
 */
const FIELDS_OF_STEP = {
  business: BusinessStep,
  activity: ActivityStep,
  people: PeopleStep,
  documents: DocumentsStep,
  review: ProfileReviewStep,
};

interface Props {
  brand: Brand;
  response: FinancialProfileResponse;
  /** The profile goes to the bank; otherwise it is only kept. */
  isForBank: boolean;
}

/** Each step is saved on going on from it, and the next visit begins at the first that isn't complete. */
export function ProfileWizard({ brand, response, isForBank }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const offered = offeredRequirements(response);
  // Used wherever the profile matches no requirements of its own. The `!` relies on at least one
  // set being offered.
  const home = offered.find(({ countryCode }) => countryCode === bankCountryCode(brand.country)) ?? offered[0]!;
  // Made once and held in state, so that renders before the first save share one and the same
  // blank application.
  const [blank] = useState(() => newApplication(home));
  const saved = response.application ?? blank;
  // Consent isn't read from the response. It begins as null on each mount and is held here once a
  // save has gone through, to be merged into the form's initial values.
  const [consent, setConsent] = useState<ConsentDraft | null>(null);
  const [isKept, setIsKept] = useState(false);
  const heading = useRef<HTMLHeadingElement>(null);

  // The result can be missing, which is why the rendering falls back to `home`.
  const rulesOf = (profile: Application) => requirementsFor(profile, offered);
  const isComplete = (of: ProfileStep, profile: Application) =>
    isProfileStepComplete(of, profile, isForBank, rulesOf(profile));
  const lacksConsent = (given: ConsentDraft | null) => isForBank && !isConsentComplete(given);
  // The documents step stays open until the consent is complete, even if its documents are all
  // there. `submit` expects "review" as the answer once nothing else is open, and the `!` relies
  // on some step being found.
  const firstOpenStep = (profile: Application, given: ConsentDraft | null) =>
    PROFILE_STEPS.find((each) => !isComplete(each, profile) || (each === "documents" && lacksConsent(given)))!;
  // Worked out on mount only, so a later refresh of the response doesn't move the user. Passing
  // null means that a profile for the bank has its documents step open at the start of each visit.
  const [step, setStep] = useState(() => firstOpenStep(saved, null));
  const index = PROFILE_STEPS.indexOf(step);

  function problemsOf(of: ProfileStep, values: ProfileValues): Problems {
    const profile = applicationOf(values);
    const own = stepProblems(of, profile, isForBank, rulesOf(profile));
    // Consent is reported on the documents step alone. Where it isn't lacking the value is false,
    // which `inWords` drops.
    return { ...own, consent: of === "documents" && lacksConsent(values.consent) && "consent" };
  }
  // Turns problem keys into pairs of field path and translated message, leaving out the paths
  // without a problem. For example, { email: false, consent: "consent" } gives one pair, for
  // consent.
  const inWords = (problems: Problems) =>
    Object.entries(problems).flatMap(([path, key]) => (key ? [[path, t(`validation.${key}`)] as const] : []));

  function goTo(next: ProfileStep) {
    // The new step must be in the DOM before the heading takes focus. Without the flush, focus
    // would land while the heading still shows the old step's title.
    flushSync(() => setStep(next));
    heading.current?.focus();
  }

  const save = useBrandWrite({
    brandId: brand.id,
    async write(values: ProfileValues, attempt) {
      // The revision in the form says which saved state this edit builds on. The one that comes
      // back is what `submit` hands to the bank.
      const revision = await saveApplication(brand.id, values.revision, toSavedForm(applicationOf(values)), attempt);
      // Runs only after the save has succeeded, so the consent in the form's next initial values
      // is the one that went with the saved profile.
      setConsent(values.consent);
      return revision;
    },
    refreshes: { queryKey: profileKey(brand.id) },
    // Gives a translated message for a validation failure that is recognised, and an empty result
    // for others.
    failure(failure) {
      const key = mapProfileValidationMessage(failure);
      return key && t(`validation.${key}`);
    },
  });
  const send = useBrandWrite({
    brandId: brand.id,
    // Takes the revision as an argument, because the form's own value is older than the save that
    // comes just before.
    write: (sent: { revision: Version; consent: ConsentDraft | null }) =>
      submitApplication(brand.id, sent.revision, sent.consent),
    refreshes: { queryKey: bankingKeys.root(brand.id) },
    success: t("sent"),
  });

  async function submit(values: ProfileValues, { form }: Submission<ProfileValues>) {
    // Checked against all steps, since the stepper lets the user reach the review with earlier
    // steps unfinished.
    const open = firstOpenStep(applicationOf(values), values.consent);
    if (step === "review" && open !== "review") {
      goTo(open);
      // Only the first problem is shown, tied to its field. The defaults cover a step that counts
      // as open though it has no problem to name.
      const [field, message = ""] = inWords(problemsOf(open, values))[0] ?? [];
      throw new ShownFailure(message, { field });
    }
    // Runs on each step, and a failure here stops both the move and the submission. The order
    // matters on review too: the bank is sent the revision that this save returns.
    const revision = await save(values);
    // The `!` holds as long as "review" is the last of the steps.
    if (step !== "review") return goTo(PROFILE_STEPS[index + 1]!);
    if (!isForBank) return setIsKept(true);
    try {
      await send({ revision, consent: values.consent });
    } catch (failure) {
      // The save went through, and the next try builds on it.
      form.set("revision", revision);
      throw failure;
    }
  }

  const Fields = FIELDS_OF_STEP[step];
  // Selects the texts for a profile that is stored but not sent, and allows the notice that it was
  // kept.
  const isOnlyKept = step === "review" && !isForBank;
  const lastAction = isForBank ? t("actions.send") : t("actions.save");
  return (
    <UploadContext value={(file, subject) => uploadDocument(brand.id, saved, file, subject)}>
      <Form<ProfileValues>
        initialValues={{ ...valuesOf(saved, rulesOf(saved) ?? home), consent }}
        validate={(values) => Object.fromEntries(inWords(problemsOf(step, values)))}
        onSubmit={submit}
        draftName={false}
      >
        {({ values, isDirty, isSubmitting, hasErrors, forgetErrors }) => {
          // Errors belong to the step being left, so they are cleared before the next one appears.
          // `submit` calls `goTo` directly instead, as it has a failure to show after the move.
          function turnTo(other: ProfileStep) {
            forgetErrors();
            goTo(other);
          }
          const problems = problemsOf(step, values);
          // A missing consent alone raises no banner; some other problem of this step must remain.
          // Problems are recomputed from the current values, so the banner goes away once they are
          // solved.
          const hasBanner = hasErrors && inWords({ ...problems, consent: false }).length > 0;
          return (
            <>
              <ProfileProgress
                step={step}
                isComplete={(of) => isComplete(of, applicationOf(values))}
                onSelect={turnTo}
              />
              <Card contentClassName="tw:flex tw:flex-col tw:gap-4">
                <div>
                  {step === "review" && (
                    <p className="tw:text-xs tw:font-medium tw:text-ink-soft">{t("steps.review.eyebrow")}</p>
                  )}
                  <h2
                    ref={heading}
                    tabIndex={-1}
                    className="tw:scroll-mt-48 tw:text-lg tw:font-semibold tw:outline-none"
                  >
                    {t(`steps.${step}.${isOnlyKept ? "savedTitle" : "title"}`)}
                  </h2>
                  <p className="tw:text-sm tw:text-ink-soft">
                    {t(`steps.${step}.${isOnlyKept ? "savedDescription" : "description"}`)}
                  </p>
                </div>
                {hasBanner && (
                  <Callout iconName="error-circle">{t(`validation.${profileStepMessage(step, problems)}`)}</Callout>
                )}
                <Fields brandId={brand.id} requirements={rulesOf(values) ?? home} {...{ offered, isForBank }} />
                <div aria-live="polite" className="tw:empty:sr-only">
                  {isOnlyKept && isKept && !isDirty && <Callout iconName="tick-circle">{t("kept")}</Callout>}
                </div>
                <FormFailure />
              </Card>
              <div className="tw:flex tw:justify-end tw:gap-2">
                {index > 0 && (
                  <Button variant="tertiary" disabled={isSubmitting} onClick={() => turnTo(PROFILE_STEPS[index - 1]!)}>
                    {t("actions.back")}
                  </Button>
                )}
                <SubmitButton>{step === "review" ? lastAction : t("actions.continue")}</SubmitButton>
              </div>
              {isDirty && <RouteLeavingGuard routerWillLeave={() => false} />}
              <KeptInMemory />
            </>
          );
        }}
      </Form>
    </UploadContext>
  );
}
