/*
 * Lets the user switch a website between automatic and hand-picked events, and shows the list that
 * goes with the saved setting. `SiteEventsPanel` takes the source from `site`, so the list changes
 * only when the saved setting does, while `SourceChoice` shows a pressed option at once. Adding by
 * ticket link and asking other brands are available with either source.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isVersionConflict } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { Icon } from "@/kit/icons/Icon";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { PanelProps } from "../editor/panels";
import { clearFailedWrites } from "../saving/useSaveStatus";
import { autoSiteEventsQuery } from "../sites/site-queries";
import { eventsSourceOf, type EventsSource } from "../sites/site-settings";
import { useSiteSettingsSave } from "../saving/useSiteSettingsSave";
import { ChosenEvents } from "./ChosenEvents";
import { OtherBrands } from "./OtherBrands";
import { SiteEventLine, useSiteEventName } from "./SiteEventLine";
import { TicketLinkAdder } from "./TicketLinkAdder";
import { useRemoveEvent } from "./useRemoveEvent";

/** Which events a website lists, and in which order. */
export function SiteEventsPanel({ brandId, site, onUnsaved }: PanelProps) {
  const source = eventsSourceOf(site);
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <SourceChoice brandId={brandId} site={site} />
      {source === "auto" && <AutomaticEvents brandId={brandId} siteId={site.id} />}
      {source === "selected" && <ChosenEvents brandId={brandId} siteId={site.id} onUnsaved={onUnsaved} />}
      <TicketLinkAdder brandId={brandId} site={site} />
      <OtherBrands brandId={brandId} site={site} />
    </div>
  );
}

/**
 * Sets the order of the options. Each value is also part of its text keys, such as `source.auto`
 * and `source.autoHint`, so a new source needs both texts.
 */
const SOURCES = ["auto", "selected"] as const;
/**
 * Given both to the save and to `clearFailedWrites`. The two have to match, or discarding would
 * leave the recorded failure behind.
 */
const KIND = "eventsSource";

function SourceChoice({ brandId, site }: Pick<PanelProps, "brandId" | "site">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const save = useSiteSettingsSave(brandId, site.id, { success: t("toasts.sourceSaved"), kind: KIND });
  // The option that was pressed but isn't settled yet. It takes precedence over the website's
  // setting in the radio group, and `undefined` lets that setting show again.
  const [held, setHeld] = useState<EventsSource>();

  // Also called by the callout to repeat a held choice. Only `events_source` is sent, so the other
  // settings aren't part of the change.
  async function choose(source: EventsSource) {
    setHeld(source);
    try {
      await save({ id: site.id, changes: { settings: { events_source: source } } });
      // Released only after the save, as the group would otherwise jump back to the old option
      // while the request runs.
      setHeld(undefined);
    } catch (failure) {
      // A version conflict keeps the choice and is claimed here, because the callout tells the
      // user about it. After any other failure the group returns to the saved option, and the
      // failure is left unclaimed.
      if (isVersionConflict(failure)) claimFailure(failure);
      else setHeld(undefined);
    }
  }
  // Brings the group back to the saved option and removes the failed write, so that neither still
  // speaks of the dropped choice.
  function discard() {
    setHeld(undefined);
    clearFailedWrites(site.id, KIND);
  }
  // The callout needs a held choice and no running save. Pressing "save again" therefore hides it
  // until the outcome is known, and the group is disabled meanwhile.
  return (
    <>
      <TwRadioGroupField<EventsSource>
        aria-label={t("listLabel")}
        groups={SOURCES.map((value) => ({ value, label: t(`source.${value}`), description: t(`source.${value}Hint`) }))}
        value={held ?? eventsSourceOf(site)}
        disabled={save.isPending}
        onChange={(source) => void choose(source)}
      />
      {held && !save.isPending && (
        <Callout iconName="warning" role="alert">
          {t("sourceUnsaved")}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button variant="tertiary" size="xs" onClick={() => void choose(held)}>
              {t("sourceSaveAgain")}
            </Button>
            <Button variant="tertiary" size="xs" onClick={discard}>
              {t("sourceDiscard")}
            </Button>
          </div>
        </Callout>
      )}
    </>
  );
}

/**
 * This list can't be reordered, and a row has a remove button only if its event's `source` is
 * "selected".
 */
function AutomaticEvents({ brandId, siteId }: { brandId: string; siteId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const events = useQuery(autoSiteEventsQuery(brandId, siteId));
  // The remove button has only an icon, so its label carries the name, worked out by the same rule
  // as the one shown in the row.
  const nameOf = useSiteEventName();
  // One dialog after the list serves all rows, as `remove` is told which event was pressed.
  const { remove, dialog } = useRemoveEvent(brandId, siteId);
  return (
    <Part title={t("listLabel")}>
      <LoadState of={events} loading={<LoadingPanel rows={4} label={t("loading")} />} failedTitle={t("loadError")}>
        {(listed) => (
          <>
            <ul aria-label={t("listLabel")} className="tw:divide-y tw:divide-line">
              {listed.map((event) => (
                <li key={event.shopProductId}>
                  <SiteEventLine event={event}>
                    {/* Another brand's, which somebody has chosen. */}
                    {event.source === "selected" && (
                      <Button
                        variant="ghost"
                        size="icon-compact"
                        aria-label={t("remove", { name: nameOf(event) })}
                        startIcon={<Icon name="cross" size={14} />}
                        onClick={() => void remove(event)}
                      />
                    )}
                  </SiteEventLine>
                </li>
              ))}
            </ul>
            {dialog}
          </>
        )}
      </LoadState>
    </Part>
  );
}
