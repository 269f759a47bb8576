import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, Navigate, useSearchParams } from "react-router";
import type { Brand } from "@/brands/brand";
import { newRequestKey } from "@/kernel/api/request-key";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/Button";
import { EmptyState } from "@/kit/EmptyState";
import { LoadingBar } from "@/kit/LoadingBar";
import { LoadState } from "@/kit/LoadState";
import type { Event } from "../event";
import { useEvent } from "../event-service";
import { useWizardBrands } from "./basics/useWizardBrands";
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
  const eventId = useSearchParams()[0].get("eventId");
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const { brands, hasNone, isFetched } = useWizardBrands();
  const draft = useEvent(eventId);

  if (!isFetched) return <LoadingBar className="tw:min-h-[60vh]" size="sm" />;
  if (eventId)
    return <LoadState of={draft}>{(event) => <Start key={event.id} brands={brands} event={event} />}</LoadState>;
  if (!hasNone || isStaff) return <Start brands={brands} />;
  return (
    <EmptyState
      iconName="brands"
      titleAs="h1"
      title={t("wizard.noBrand.title")}
      description={t("wizard.noBrand.text")}
      actions={
        <Button as={Link} to="/brands/new">
          {t("newEvent.createBrand")}
        </Button>
      }
    />
  );
}

function Start({ brands, event }: { brands: Brand[]; event?: Event }) {
  const { t } = useTranslation("events");
  const [address] = useSearchParams();
  const timeZone = useAppSelector((state) => state.auth.user?.timeZone);
  const [isFinished] = useState(!!event && !event.flagDraft);

  const [initialValues] = useState((): WizardForm => {
    const visit = { start: NO_START, slugSeed: newRequestKey(), eventId: event?.id ?? "" };
    if (!event) {
      const only = brands.length === 1 ? brands[0] : undefined;
      const brandId = address.get("brandId") ?? only?.id ?? "";
      const brand = brands.find(({ id }) => id === brandId);
      const brandDisplayName = brand?.displayName ?? address.get("displayName") ?? "";
      return { ...toWizardValues({ timezone: timeZone }), ...homeOf(brand), brandId, brandDisplayName, ...visit };
    }
    const base = toWizardValues(event);
    const template = findEventTemplate(address.get("template") ?? "");
    if (!template || event.createdFrom) return { ...base, ...visit };
    const answers = defaultAnswers(template);
    const { values } = buildWizardValuesFromTemplate(template, answers, t, {
      base,
      currencyCode: currencyCodeOf(base),
    });
    return { ...values, ...visit, start: { ...NO_START, choice: { templateId: template.id, answers } } };
  });

  if (isFinished) return <Navigate to={`/event/${initialValues.eventId}/details`} replace />;
  return <EventWizard initialValues={initialValues} />;
}
