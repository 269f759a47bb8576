import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { LoadState } from "@/kit/status/LoadState";
import { toWebAddress } from "@/kit/values/web-address";
import { applicationSettingsQuery } from "./application-settings";

export function ApplyLinkRow({ url }: { url: string }) {
  const { t } = useTranslation("promoterApplications", { keyPrefix: "link" });
  const address = toWebAddress(url);
  if (!address) return null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      <span title={url} className="tw:w-40 tw:grow tw:truncate tw:text-ink-soft">
        {url}
      </span>
      <Clipboard text={url} ariaLabel={t("copy")} tooltipText={t("copy")} copiedTooltipText={t("copied")} />
      <Button as="a" href={address} target="_blank" rel="noopener noreferrer" variant="tertiary" size="sm">
        {t("preview")}
      </Button>
    </div>
  );
}

/** Finds the apply link of one of a brand's events. */
export function BrandApplyLinks({ brandId }: { brandId: string }) {
  const { t } = useTranslation("promoterApplications");
  const [eventId, setEventId] = useState("");
  const settings = useQuery({ ...applicationSettingsQuery({ scope: "event", id: eventId }), enabled: !!eventId });
  const note = (key: string) => <output className="tw:text-sm tw:text-ink-soft">{t(key)}</output>;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <span className="tw:text-sm tw:font-medium">{t("settings.brandApplyLinks")}</span>
      <EventPicker
        brandId={brandId}
        ariaLabel={t("settings.brandApplyLinks")}
        placeholder={t("filters.searchEvents")}
        isClearable
        value={eventId}
        onChange={(id: string) => setEventId(id)}
      />
      {eventId && (
        <LoadState of={settings} loading={note("settings.loading")}>
          {({ applyUrl, accepting }) => (
            <>
              <ApplyLinkRow url={applyUrl} />
              {!accepting && note("settings.brandEventOff")}
            </>
          )}
        </LoadState>
      )}
    </div>
  );
}
