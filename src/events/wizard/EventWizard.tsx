import { FormikProvider, useFormik } from "formik";
import { useDeferredValue, useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useSearchParams } from "react-router";
import { useBrand } from "@/kernel/brands/brand-service";
import { withEdits, withoutContested } from "@/kernel/form/form-values";
import { useKeptDraft, type Draft } from "@/kernel/session/useKeptDraft";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { standingRefusals, type Refusal } from "../form/refused-fields";
import { useWizardBrands } from "./basics/useWizardBrands";
import { useEventSave } from "./create/useEventSave";
import { staysOpenAt } from "./draft-link";
import { GalleryScreen, TemplateScreen } from "./start/StartScreens";
import { reachableStage, validateWizard, type Stage, type Step } from "./steps";
import { findEventTemplate } from "./templates/catalogue";
import { useCommunityTemplates } from "./templates/template-service";
import { hasUnsavedInput, isOverruled, visitOf, type WizardForm } from "./wizard-form";
import { currencyCodeOf } from "./wizard-values";
import { WizardSteps } from "./WizardSteps";

const CONFIRMED = { confirmedNavigation: true };

const withStage = (step: Stage) => (address: URLSearchParams) => ({ ...Object.fromEntries(address), step });

interface Props {
  initialValues: WizardForm;
  /** The new event is on the server, as a draft. */
  onEventMade?: (eventId: string) => void;
}

/** The wizard's form and its stages. The stage is in the address, so that the browser's back button steps back. */
export function EventWizard({ initialValues, onEventMade }: Props) {
  const { t } = useTranslation("events");
  const [address, setAddress] = useSearchParams();
  const { pathname } = useLocation();
  const [saved, setSaved] = useState(initialValues);
  const [refusal, setRefusal] = useState<Refusal<WizardForm>>();
  const save = useEventSave(initialValues);

  const validate = (values: WizardForm) => ({ ...validateWizard(values, t), ...standingRefusals(refusal, values) });
  const form = useFormik({ initialValues, validate, onSubmit: () => {} });
  const { values, validateForm } = form;
  const { eventId } = values;
  useEffect(() => void (refusal && validateForm()), [refusal, validateForm]);

  const [isContested, setIsContested] = useState(false);
  /** Somebody who comes for a new event finds another that they left unfinished in this tab. */
  const [found, setFound] = useState<Draft<WizardForm>>();
  const asked = address.get("step") ?? (initialValues.eventId ? "basics" : null);
  const keptForm = { values, initialValues: saved, dirty: eventId ? hasUnsavedInput(values, saved) : form.dirty };
  useKeptDraft(`event-wizard:${eventId || "new"}`, keptForm, {
    restore(draft) {
      // The event may have moved on since; the rows and the rest of the visit are the page's own.
      void form.setValues({ ...withEdits(initialValues, draft.saved, draft.values), ...visitOf(draft.values) });
      if (!asked && hasUnsavedInput(draft.values, draft.saved)) setFound(draft);
      if (!initialValues.eventId || !isOverruled(initialValues, draft.saved, draft.values)) return;
      setIsContested(true);
      // Another reload asks again.
      setSaved(draft.saved);
    },
  });
  function settle(choice: WizardForm) {
    void form.setValues({ ...choice, ...visitOf(values) });
    setSaved(initialValues);
    setIsContested(false);
  }
  const loadTheirs = () => settle(withEdits(initialValues, saved, withoutContested(initialValues, saved, values)));
  // Fields wait for the kept draft, or they would start from the blank form's values.
  const isRestored = useDeferredValue(true, false);

  // A reload finds the event and its input again, and the next new event starts blank.
  const isNamed = !eventId || address.get("eventId") === eventId;
  const nameEvent = useEffectEvent(() => {
    onEventMade?.(eventId);
    setAddress((current) => ({ ...Object.fromEntries(current), eventId }), { replace: true, state: CONFIRMED });
  });
  useEffect(() => {
    if (!isNamed) nameEvent();
  }, [isNamed]);

  const community = useCommunityTemplates();
  const template = findEventTemplate(values.start.choice.templateId ?? "", community.data);
  const { brands } = useWizardBrands();
  const brand = useBrand(values.brandId).data;
  const currencyCode = currencyCodeOf(values, brand ?? brands[0]);
  const errors = validate(values);
  const stage = reachableStage(asked, !!template, errors);

  const isAtStep = stage !== "gallery" && stage !== "template";
  // What the steps are still doing goes on behind the template's questions.
  const [step, setStep] = useState<Step>();
  if (isAtStep && stage !== step) setStep(stage);
  const [uploads] = useState(() => new Set<object>());

  function goTo(next: Stage) {
    setFound(undefined);
    setAddress(withStage(next));
  }
  function discardFound() {
    void form.setValues(initialValues);
    setFound(undefined);
  }
  /** It stays with the brand that it was begun for. */
  function continueFound({ saved: before, values: typed }: Draft<WizardForm>) {
    const { brandId, brandDisplayName, country, timezone, currency, createdFrom, start } = typed;
    void form.setValues({ ...values, brandId, brandDisplayName, country, timezone, currency });
    setSaved(before);
    setFound(undefined);
    const step = createdFrom || !start.choice.templateId ? "basics" : "template";
    setAddress((current) => ({ ...Object.fromEntries(current), brandId, displayName: brandDisplayName, step }));
  }
  const isWaiting = !isRestored || (asked === "template" && !template && community.isLoading);
  const isRedirected = !isWaiting && asked !== null && stage !== asked;
  useEffect(() => {
    if (isRedirected) setAddress(withStage(stage), { replace: true });
  }, [isRedirected, stage, setAddress]);
  useEffect(() => {
    window.scrollTo(0, 0);
    // The button that led here is gone, or stands at the end of the page.
    document.querySelector("main")?.focus({ preventScroll: true });
  }, [stage]);

  // In the state, so that a create which ends after the user has left takes them nowhere.
  const [createdId, setCreatedId] = useState<string>();

  if (isWaiting) return <LoadingBar className="tw:min-h-[60vh]" size="sm" />;
  const shared = { currencyCode, goTo };
  return (
    <FormikProvider value={form}>
      {stage === "gallery" && (
        <GalleryScreen
          {...shared}
          unfinished={found && { onContinue: () => continueFound(found), onDiscard: discardFound }}
        />
      )}
      {stage === "template" && template && <TemplateScreen {...shared} template={template} />}
      {step && (
        <PendingUploads value={uploads}>
          <div hidden={!isAtStep} className={isAtStep ? "tw:contents" : undefined}>
            <WizardSteps
              {...shared}
              step={step}
              isShown={isAtStep}
              errors={errors}
              brand={brand}
              save={save}
              onRefused={(fields) => setRefusal({ errors: fields, values })}
              onSaved={(stored = values) => setSaved(stored)}
              conflict={isContested ? { loadTheirs, keepMine: () => settle(values) } : undefined}
              onCreated={setCreatedId}
            />
          </div>
        </PendingUploads>
      )}
      {createdId && <Navigate to={`/event/${createdId}/details`} replace state={CONFIRMED} />}
      <RouteLeavingGuard
        recordParams={["eventId"]}
        routerWillLeave={(next) =>
          (next.pathname === pathname && staysOpenAt(new URLSearchParams(next.search), eventId)) ||
          (!hasUnsavedInput(values, saved) && uploads.size === 0)
        }
      />
    </FormikProvider>
  );
}
