import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { readRecord } from "@/kernel/api/loose-values";
import { eventBrandQuery } from "@/kernel/brands/brand-service";
import { normalizeEventResource } from "@/kernel/events/event";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useMay } from "@/kernel/roles/useMay";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { eventSettingsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useIsVlDomain } from "../form/form-config";
import { AccessCard } from "./cards/AccessCard";
import { ListingCard, OptionsCard, SeatsCard } from "./cards/selling-cards";
import { useEventSave } from "./event-save";
import { changedAttributes, settingsOf, settingsProblems } from "./settings-values";
import { trackingCodesOf } from "./tracking/tracking-codes";

export function EventSettingsPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const isVlDomain = useIsVlDomain();
  const hasWalletPasses = useMay("event.walletPasses");
  const brandCodes = trackingCodesOf(useQuery(eventBrandQuery(event.id)).data);
  const save = useEventSave(event, t("eventSettings.saved"));
  useWalkthrough(eventSettingsWalkthrough);

  return (
    <DashboardSectionShell title={t("eventSettings.title")} subtitle={t("eventSettings.subtitle")} width="focused">
      <Form
        aria-label={t("eventSettings.title")}
        initialValues={settingsOf(event)}
        valuesOf={(copy) => settingsOf(normalizeEventResource(readRecord(copy)))}
        validate={(values) =>
          Object.fromEntries(
            settingsProblems(values, { event, brandCodes, hasWalletPasses }).map(([name, key]) => [name, t(key)]),
          )
        }
        onSubmit={(_, { changes }) => save(changedAttributes(changes, event))}
      >
        <OptionsCard />
        <AccessCard />
        {isVlDomain && <ListingCard />}
        <SeatsCard />
        <p data-walkthrough="event-settings-save" className="tw:text-sm tw:text-ink-soft">
          {t("eventSettings.saveNote")}
        </p>
        <SaveBar />
      </Form>
    </DashboardSectionShell>
  );
}
