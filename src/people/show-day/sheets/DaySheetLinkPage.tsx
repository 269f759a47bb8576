/*
 * Shows a day sheet to a visitor who has nothing but the token in the page's address. The token
 * becomes one set of query options, which goes to TokenPage for the loading, failed and closed
 * states, and on to Sheet once there is something to show. Sheet runs the same options through
 * useQuery, so that OutdatedNote can judge the state of the query while the sheet stays on screen.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { optional, record, text, type Infer } from "@/kernel/api/record";
import { OutdatedNote } from "@/kernel/cache/OutdatedNote";
import { useDocumentTitle } from "@/kernel/document-title";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { toSafeAddress } from "@/kit/values/web-address";
import { Organiser } from "@/portals/OrganiserMark";
import { tokenLinkQuery } from "@/portals/token-link";
import { TokenPage } from "@/portals/TokenPage";
import { DaySheet } from "../../day-sheet";
import { DaySheetView } from "../../DaySheetView";
import { useShowDayLabels } from "../useShowDayLabels";

/**
 * Spreading the fields of DaySheet doesn't carry its otherNames along, so they are handed over
 * again as the second argument.
 */
const SharedSheet = record(
  {
    ...DaySheet.fields,
    event: record({ name: text, timezone: text, brand: optional(Organiser) }),
    expiresAt: optional(text),
  },
  { otherNames: DaySheet.otherNames },
);
type SharedSheet = Infer<typeof SharedSheet>;

/**
 * Both refetch settings come after the spread, so they win over whatever tokenLinkQuery sets. The
 * interval is in milliseconds: an open sheet is asked for again once a minute.
 */
const sharedSheetQuery = (token: string) => ({
  ...tokenLinkQuery({ kind: "day-sheet", token, of: SharedSheet }),
  refetchInterval: 60_000,
  // Between two looks at it, the phone was in a pocket.
  refetchOnWindowFocus: true,
});
type SharedSheetQuery = ReturnType<typeof sharedSheetQuery>;

/** A day sheet on the phone of somebody without an account. */
export function DaySheetLinkPage() {
  const { t } = useShowDayLabels();
  const { token = "" } = useParams();
  const link = sharedSheetQuery(token);
  // One title and body serve both notFound and closed, so the visitor reads the same words in
  // either case.
  const unavailable: [string, string] = [t("publicSheet.unavailableTitle"), t("publicSheet.unavailableBody")];
  return (
    <TokenPage
      link={link}
      width={760}
      worksOffline
      closedIcon="link"
      texts={{
        loading: t("states.loading"),
        failed: [t("publicSheet.cannotLoad")],
        notFound: unavailable,
        closed: () => unavailable,
      }}
    >
      {(sheet) => <Sheet link={link} sheet={sheet} />}
    </TokenPage>
  );
}

function Sheet({ link, sheet }: { link: SharedSheetQuery; sheet: SharedSheet }) {
  const { t } = useTranslation("eventShowDay");
  const format = useFormat();
  // The options are the ones TokenPage got, so the key is the same and both look at one cache
  // entry.
  const query = useQuery(link);
  const { event, expiresAt } = sheet;
  useDocumentTitle(event.name);
  // The address comes with the server's answer, so it goes through toSafeAddress before it becomes
  // an image source. Without a result the header has no image.
  const logo = toSafeAddress(event.brand?.logoUrl);
  // The moment is told in the event's time zone rather than the phone's. An empty time zone is
  // passed as undefined, and a link without an expiry gets no line at all.
  const expiry = expiresAt && format.moment(expiresAt, { timeZone: event.timezone || undefined });
  return (
    <>
      <header className="tw:flex tw:items-center tw:gap-3 tw:print:hidden">
        {logo && <img src={logo} alt="" className="tw:size-10 tw:rounded-control tw:object-cover" />}
        <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
          <h1 className="tw:text-base tw:font-semibold">{event.name}</h1>
          <span className="tw:text-sm tw:text-ink-soft">{event.brand?.name}</span>
        </div>
        <Button variant="tertiary" startIcon={<Icon name="printer" size={16} />} onClick={() => window.print()}>
          {t("actions.print")}
        </Button>
      </header>
      <OutdatedNote of={query} />
      <DaySheetView sheet={sheet} />
      {expiry && (
        <p className="tw:text-sm tw:text-ink-soft tw:print:hidden">{t("publicSheet.expires", { date: expiry })}</p>
      )}
    </>
  );
}
