/*
 * Shows each DNS record as a card with its purpose, type, host and value, the last two with a copy
 * button. Hints that concern the records as a whole stand once below the list.
 */
import { useTranslation } from "react-i18next";
import { Clipboard } from "@/kit/actions/Clipboard";
import { labelled } from "@/kit/values/labelled";
import type { SiteDomain } from "../sites/site-records";

/** What is to be added at the domain's provider, ready to copy. */
export function DnsRecords({ records, hasIntro }: { records: SiteDomain["records"]; hasIntro: boolean }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "webAddress" });
  // One such record is enough for the extra hint. The whole type has to match, in any case:
  // "alias" does, "CNAME" doesn't.
  const hasAlias = records.some(({ type }) => /^(ALIAS|ANAME)$/i.test(type));
  return (
    <>
      {hasIntro && <p className="tw:text-sm tw:text-ink-soft">{t("https.recordsIntro")}</p>}
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-2">
        {records.map(({ type, name, value, purpose }) => (
          <li key={`${type} ${name} ${value}`} className="tw:rounded-control tw:bg-sunken tw:px-3 tw:py-2.5 tw:text-sm">
            <p className="tw:mb-1.5 tw:font-medium">{t(`https.purpose.${purpose}`)}</p>
            <dl className="tw:grid tw:grid-cols-[auto_minmax(0,1fr)_auto] tw:items-baseline tw:gap-x-3 tw:gap-y-1 tw:[&_dd]:font-mono tw:[&_dd]:wrap-anywhere tw:[&_dt]:text-ink-soft">
              <dt>{t("custom.recordType")}</dt>
              <dd className="tw:col-span-2">{type}</dd>
              {(["recordHost", "recordValue"] as const).map((part) => {
                // The same text is shown, copied and named in the button's label, so the three
                // can't differ.
                const text = part === "recordHost" ? name : value;
                // Term, text and button fill the three columns of the `dl` grid. The type has no
                // button, which is why its cell spans two. Being array entries, the cells need
                // keys of their own.
                return [
                  <dt key={part}>{t(`custom.${part}`)}</dt>,
                  <dd key={`${part} text`}>{text}</dd>,
                  <dd key={`${part} copy`}>
                    <Clipboard
                      text={text}
                      ariaLabel={labelled(t("custom.copy"), text)}
                      iconSize={16}
                      placement="left"
                    />
                  </dd>,
                ];
              })}
            </dl>
          </li>
        ))}
      </ul>
      <p className="tw:text-sm tw:text-ink-soft">
        {t("custom.propagationHint")} {hasAlias && t("custom.aliasHint")}
      </p>
    </>
  );
}
