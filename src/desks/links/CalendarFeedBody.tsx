/*
 * Turns a link's token into the address of its calendar feed and offers it in three ways: added
 * through Google Calendar, opened by a calendar app, or copied as text. All three come from one
 * absolute address, and where there is none a warning takes the place of the whole body.
 */
import { useTranslation } from "react-i18next";
import { buildApiAddress } from "@/kernel/api/address";
import { appConfig } from "@/kernel/config";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import { linkPath } from "@/portals/token-link";

interface CalendarFeedBodyProps {
  token: string;
  /** Null for every stage. */
  stageName: string | null;
}

/** The event's schedule for somebody's own calendar app, which keeps it up to date. */
export function CalendarFeedBody({ token, stageName }: CalendarFeedBodyProps) {
  const { t } = useTranslation("eventSmallItems", { keyPrefix: "calendar" });
  const path = buildApiAddress(`/api/${linkPath("desk", token)}/calendar.ics`);
  // Resolving against the current page makes a relative path absolute, which an app outside the
  // browser needs. A path that is already absolute keeps its own host.
  const address = toWebAddress(new URL(path, location.href).href);
  if (!address) return <Callout iconName="warning">{t("unavailable")}</Callout>;
  // Only the scheme changes, from http or https to webcal; host, path and token stay as they are.
  const subscription = address.replace(/^https?:/, "webcal:");
  // URLSearchParams encodes the nested address, so that "webcal:" travels as "webcal%3A" and the
  // whole stays one parameter.
  const google = `${appConfig.GOOGLE_CALENDAR}/calendar/r?${new URLSearchParams({ cid: subscription })}`;
  return (
    <div className="tw:flex tw:flex-col tw:gap-5" data-walkthrough="em-calendar-feed">
      <p>{stageName ? t("introStage", { stage: stageName }) : t("intro")}</p>
      <Button as="a" size="lg" fullWidth href={google} target="_blank" rel="noopener noreferrer">
        {t("google")}
      </Button>
      <Button as="a" size="lg" fullWidth variant="tertiary" href={subscription}>
        {t("apple")}
      </Button>
      <FormControl label={t("address")} hint={t("addressHint")} htmlFor="calendar-address">
        <div className="tw:flex tw:items-center tw:gap-2">
          <Input id="calendar-address" readOnly value={address} className="tw:grow" />
          <Clipboard text={address} ariaLabel={t("copy")} tooltipText={t("copy")} copiedTooltipText={t("copied")} />
        </div>
      </FormControl>
      <Callout>{t("private")}</Callout>
    </div>
  );
}
