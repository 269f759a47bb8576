/*
 * Tells somebody whose save met a newer version what the other save did. The settings the edits
 * began from are compared with the saved ones, and each difference becomes a sentence in a list.
 * If the comparison finds nothing to tell, the saved settings are summed up instead.
 */
import { useTranslation } from "react-i18next";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { comma } from "@/kit/values/sentences";
import { diffSalesReportSettings, type SalesReportSettings } from "./report-settings";
import { useScheduleText } from "./useScheduleText";

/**
 * A locale that isn't among the supported languages is shown by its code.
 */
const languageName = (locale: string) => SUPPORTED_LANGUAGES.find(({ code }) => code === locale)?.label ?? locale;

interface NoticeProps {
  before: SalesReportSettings;
  theirs: SalesReportSettings;
}

/** Says who saved first, and what they changed. */
export function SalesReportConflictNotice({ before, theirs }: NoticeProps) {
  const { t } = useTranslation("salesReportEmails", { keyPrefix: "conflict" });
  const scheduleText = useScheduleText();
  const { enabled, schedule, added, removed, changed } = diffSalesReportSettings(before, theirs);
  // A part that didn't change yields something other than a string and is filtered out at the end;
  // one that did carries its new value, so enabled with a false "to" gives "turnedOff". One
  // recipient can add up to three lines. The finished text is also the React key of its line.
  const lines = [
    enabled && t(enabled.to ? "turnedOn" : "turnedOff"),
    schedule && t("scheduleChanged", { from: scheduleText(schedule.from), to: scheduleText(schedule.to) }),
    ...added.map(({ email }) => t("added", { email })),
    ...removed.map(({ email }) => t("removed", { email })),
    ...changed.flatMap(({ email, locale, includeRevenue, nameChanged }) => [
      locale && t("languageChanged", { email, from: languageName(locale.from), to: languageName(locale.to) }),
      includeRevenue && t(includeRevenue.to ? "revenueShown" : "revenueHidden", { email }),
      nameChanged && t("nameChanged", { email }),
    ]),
  ].filter((line) => typeof line === "string");
  // A save by the system is told as such even if a name is present; with neither, it was
  // "bySomeone".
  const who = theirs.updatedBySystem ? "bySystem" : theirs.updatedBy ? "byPerson" : "bySomeone";

  return (
    <>
      <p className="tw:font-medium">{t(who, { name: theirs.updatedBy })}</p>
      {lines.length ? (
        <div>
          <p>{t("whatChanged")}</p>
          <ul className="tw:list-disc tw:pl-5">
            {lines.map((line) => (
              <li key={line}>{line}</li>
            ))}
          </ul>
        </div>
      ) : (
        <SalesReportSettingsSummary settings={theirs} />
      )}
    </>
  );
}

/**
 * An empty list of recipients joins to an empty text, which is falsy, and so reads as "nobody".
 */
function SalesReportSettingsSummary({ settings }: { settings: SalesReportSettings }) {
  const { t } = useTranslation("salesReportEmails", { keyPrefix: "conflict" });
  const scheduleText = useScheduleText();
  return (
    <DefinitionList>
      <DefinitionItem label={t("status")}>{t(settings.enabled ? "on" : "off")}</DefinitionItem>
      <DefinitionItem label={t("schedule")}>{scheduleText(settings)}</DefinitionItem>
      <DefinitionItem label={t("people")}>
        {settings.recipients.map(({ email }) => email).join(comma()) || t("nobody")}
      </DefinitionItem>
    </DefinitionList>
  );
}
