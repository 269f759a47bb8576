/*
 * Shows a power sheet to whoever holds its link. The token from the address becomes a query,
 * `TokenPage` deals with loading and failure, and only a loaded sheet reaches `Sheet`, which draws
 * the totals, a table for each group and the times in the footer.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { getFormat } from "@/kernel/format/useFormat";
import { EmptyState } from "@/kit/status/EmptyState";
import { PublicHeader } from "@/portals/PublicFrame";
import { TokenPage } from "@/portals/TokenPage";
import { powerSheetQuery, type PowerSheet } from "./power-sheet-link";

/**
 * Shared by head and body cells. The table's layout is fixed, so a long word can't widen its
 * column and has to break instead.
 */
const CELL = "tw:border-b tw:border-line tw:py-2 tw:pr-3 tw:text-left tw:wrap-anywhere";

/** What the traders need where, for whoever lays cables and pipes. */
export function PowerSheetPage() {
  const { t } = useTranslation("eventTraders", { keyPrefix: "powerSheet" });
  const { token = "" } = useParams();
  // Title and body, used both for a link that isn't found and for a closed one, so the two look
  // the same to the reader.
  const isGone: [string, string] = [t("goneTitle"), t("goneBody")];
  return (
    <TokenPage
      keepsLastPage
      width={760}
      link={powerSheetQuery(token)}
      texts={{
        loading: t("loading"),
        failed: [t("errorTitle"), t("errorBody")],
        notFound: isGone,
        closed: () => isGone,
      }}
    >
      {(sheet) => <Sheet sheet={sheet} />}
    </TokenPage>
  );
}

/**
 * Draws a sheet that has loaded. Amps fall back to a dash through `??`, so a stated 0 is printed
 * as 0 and only a missing value gets the dash; for water the dash means no.
 */
function Sheet({ sheet }: { sheet: PowerSheet }) {
  const { t, i18n } = useTranslation("eventTraders", { keyPrefix: "powerSheet" });
  const { organiser, event, zone, traders, amps, water, groups, generatedAt, expiresAt } = sheet;
  // Counts over all groups, and 0 counts as stated: rows with 16, 0 and null give 1. The header
  // shows this beside the totals, which come ready in the sheet and aren't added up here.
  const notStated = groups.flatMap(({ rows }) => rows).filter((row) => row.amps === null).length;
  // Accepts null because `expiresAt` is optional in the sheet.
  const moment = (at: string | null) => getFormat(i18n.language).moment(at, { dateStyle: "long", timeStyle: "short" });
  // This stands in for the header as well, hence the `h1`. It has to stay below the hook above,
  // and a sheet of the whole site passes it, having no zone.
  if (zone?.isRemoved) return <EmptyState iconName="warning" titleAs="h1" title={t("zoneRemoved")} />;
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={zone ? t("titleZone", { zone: zone.name }) : t("title")}
        facts={[event.name]}
      >
        <p className="tw:font-medium">{t("totals", { traders, amps, water })}</p>
        {notStated > 0 && <p>{t("notStated", { traders: notStated })}</p>}
      </PublicHeader>
      {!groups.length && <EmptyState iconName="info" title={t("empty")} />}
      {groups.map((group) => (
        <section key={group.name}>
          <h2 className="tw:text-lg tw:font-semibold">{group.name ?? t("notOnMap")}</h2>
          <p className="tw:text-sm tw:text-ink-soft">{t("groupTotals", { amps: group.amps, water: group.water })}</p>
          <table className="tw:mt-2 tw:w-full tw:table-fixed tw:border-collapse tw:text-sm tw:[&_th:nth-child(2)]:w-2/5">
            <thead>
              <tr>
                {(["pitch", "trader", "amps", "water"] as const).map((column) => (
                  <th key={column} scope="col" className={`${CELL} tw:font-medium tw:text-ink-soft`}>
                    {t(column)}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {group.rows.map((row) => (
                <tr key={`${row.pitch} ${row.trader}`}>
                  <td className={CELL}>{row.pitch ?? "—"}</td>
                  <td className={CELL}>{row.trader}</td>
                  <td className={CELL}>{row.amps ?? "—"}</td>
                  <td className={CELL}>{row.water ? t("yes") : "—"}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </section>
      ))}
      <footer className="tw:text-sm tw:text-ink-soft">
        {t("footer", { generated: moment(generatedAt), expires: moment(expiresAt) })}
      </footer>
    </>
  );
}
