/*
 * Decides what a visitor to the wizard's address gets: a loading bar, the wizard for a new event
 * or a kept draft, a refusal, or an invitation to create a brand. EventWizardPage tracks the
 * visit, meaning which event the address stands for, and Start turns brands, event and address
 * into the form's first values. Start computes those values once per mount, so its `key` decides
 * when a form is thrown away and begun afresh.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, Navigate, useSearchParams } from "react-router";
import type { Brand } from "@/kernel/brands/brand";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { LoadState } from "@/kit/status/LoadState";
import type { Event } from "@/kernel/events/event";
import { useEvent } from "@/kernel/events/event-query";
import { useWizardBrands } from "./basics/useWizardBrands";
import { fitsWizard, mayContinueDraft, staysOpenAt, withoutStandInName } from "./draft-link";
import { EventWizard } from "./EventWizard";
import { NO_START } from "./start/conversation";
import { findEventTemplate } from "./templates/catalogue";
import { defaultAnswers } from "./templates/template";
import { buildWizardValuesFromTemplate } from "./templates/template-values";
import type { WizardForm } from "./wizard-form";
import { currencyCodeOf, homeOf, toWizardValues } from "./wizard-values";

/** A new event, for the address's `brandId` if it names one; with `eventId` (and a `template`), a draft to continue. */
export function EventWizardPage() {
  const { t } = useTranslation("events");
  const [address] = useSearchParams();
  const draftId = address.get("eventId") ?? "";
  // The event is at first the draft that is continued, and later the one that the form has made.
  const [visit, setVisit] = useState({ number: 0, draftId, eventId: draftId });
  // Setting state while rendering makes React run this component again at once, before the old
  // form is drawn for the new address. The raised number changes the key of a new event's Start,
  // which then mounts with fresh values.
  if (!staysOpenAt(address, visit.eventId)) setVisit({ number: visit.number + 1, draftId, eventId: draftId });
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const { brands, hasNone, hasOthers, isFetched } = useWizardBrands();
  // Follows draftId and not eventId. When the form makes its event, only eventId changes, so no
  // load starts and the open form isn't swapped for a loading state.
  const draft = useEvent(visit.draftId || null);

  // Start reads the brands once, on mounting; shown any earlier, it would miss the user's only
  // brand as the default.
  if (!isFetched) return <LoadingBar className="tw:min-h-[60vh]" size="sm" />;
  if (visit.draftId)
    return <LoadState of={draft}>{(event) => <Start key={event.id} brands={brands} event={event} />}</LoadState>;
  if (!hasNone || isStaff)
    return (
      <Start
        key={visit.number}
        brands={brands}
        onEventMade={(eventId) => setVisit((current) => ({ ...current, eventId }))}
      />
    );
  const texts = hasOthers ? "wizard.noRight" : "wizard.noBrand";
  return (
    <EmptyState
      iconName="brands"
      titleAs="h1"
      title={t(`${texts}.title`)}
      description={t(`${texts}.text`)}
      actions={
        <Button as={Link} to="/brands/new">
          {t("newEvent.createBrand")}
        </Button>
      }
    />
  );
}

interface StartProps {
  brands: Brand[];
  event?: Event;
  /**
   * Passed for a new event alone. It records the id in the visit, so that the page knows the event
   * when EventWizard adds that id to the address.
   */
  onEventMade?: (eventId: string) => void;
}

function Start({ brands, event, onEventMade }: StartProps) {
  const { t } = useTranslation("events");
  const [address] = useSearchParams();
  const user = useAppSelector((state) => state.auth.user);
  const { hasOthers } = useWizardBrands();
  // Asked once, on mounting, so a later reload of the event's data can't send somebody away from a
  // form they are filling in.
  const [belongsToDetails] = useState(!!event && !fitsWizard(event));

  const [initialValues] = useState((): WizardForm => {
    const visit = { start: NO_START, slugSeed: "", eventId: event?.id ?? "" };
    if (!event) {
      const only = brands.length === 1 ? brands[0] : undefined;
      const asked = address.get("brandId");
      // An unreachable brand in the address is dropped only if hasOthers is set. With brands [A]
      // and "B" asked for, the result is then A; with [A, C] it is empty. Without hasOthers, "B"
      // is kept and its name comes from the address's `displayName`.
      const isOutOfReach = hasOthers && !brands.some(({ id }) => id === asked);
      const brandId = (isOutOfReach ? null : asked) ?? only?.id ?? "";
      const brand = brands.find(({ id }) => id === brandId);
      const brandDisplayName = brand?.displayName ?? address.get("displayName") ?? "";
      const blank = toWizardValues({ timezone: user?.timeZone });
      return { ...blank, ...homeOf(brand, blank.timezone), brandId, brandDisplayName, ...visit };
    }
    const base = toWizardValues(withoutStandInName(event, t("wizard.untitledEvent")));
    const template = findEventTemplate(address.get("template") ?? "");
    // A draft that already has createdFrom keeps its own values, even if the address still names a
    // template; filling it in again would replace what was entered.
    if (!template || event.createdFrom) return { ...base, ...visit };
    const currencyCode = currencyCodeOf(base);
    const answers = defaultAnswers(template, currencyCode);
    const { values } = buildWizardValuesFromTemplate(template, answers, t, { base, currencyCode });
    // `start` has to follow `visit`, whose NO_START would otherwise erase the choice by which
    // EventWizard finds the template.
    return { ...values, ...visit, start: { ...NO_START, choice: { templateId: template.id, answers } } };
  });

  // The right is checked before the redirect, and both come after the hooks, which React needs to
  // run in the same order on each render.
  if (event && !mayContinueDraft(event, user)) return <PermissionDeniedPage />;
  if (belongsToDetails) return <Navigate to={`/event/${initialValues.eventId}/details`} replace />;
  return <EventWizard initialValues={initialValues} onEventMade={onEventMade} />;
}
