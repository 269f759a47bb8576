/*
 * Turns the token in the address into a pack on the screen. TokenPage gets the query for that
 * token together with the words for loading, failure and a closed link, and hands a loaded page to
 * Pack. Pack draws the header, leaves out the items it can't show and gives each of the others to
 * PackSection, along with the token that the section needs for its own requests.
 */
import { useParams } from "react-router";
import { useDocumentPackLabels } from "@/artists/useDocumentPackLabels";
import { EmptyState } from "@/kit/status/EmptyState";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { packLinkQuery, type PackPage } from "./pack-link";
import { PackSection } from "./PackSection";

/**
 * The kinds that PackSection has content for. An item of another kind is dropped, as it would come
 * out as a card with nothing in it.
 */
const SHOWN = ["file", "note", "day_sheet", "contract", "rider"];

/** Somebody's own copy of a document pack. */
export function PackLinkPage() {
  const { t } = useDocumentPackLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={packLinkQuery(token)}
      width={760}
      keepsLastPage
      texts={{
        loading: t("page.loading"),
        failed: [t("page.loadErrorTitle"), t("page.loadErrorBody")],
        notFound: [t("page.notFoundTitle"), t("page.notFoundBody")],
        // Any state but "expired" reads as stopped. The organiser can be missing here, and then
        // the advice to ask again names nobody.
        closed: ({ state, organiser }) => [
          t(state === "expired" ? "page.expiredTitle" : "page.stoppedTitle"),
          organiser ? t("page.askAgainFrom", { organiser: organiser.name }) : t("page.askAgain"),
        ],
      }}
    >
      {(page) => <Pack token={token} page={page} />}
    </TokenPage>
  );
}

function Pack({ token, page }: { token: string; page: PackPage }) {
  const { t, dayLabel, dateTimeLabel } = useDocumentPackLabels();
  const { organiser, event, pack, person, expiresAt } = page;
  // The team may have taken a file out of its documents since.
  const items = page.items.filter(({ kind, file }) => SHOWN.includes(kind) && (kind !== "file" || !!file));
  // Emptiness is judged by what is left after the filter: a pack whose one item is a file that is
  // gone shows the empty notice, not a bare header.
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={pack.name}
        facts={[event.name, event.date && dayLabel(event.date), event.venueName]}
      >
        <p className="tw:font-medium tw:wrap-anywhere">{t("page.for", { name: person.name })}</p>
        {pack.intro && <p className="tw:whitespace-pre-line tw:wrap-anywhere">{pack.intro}</p>}
        {expiresAt && (
          <p className="tw:text-sm tw:text-ink-soft">{t("page.worksUntil", { when: dateTimeLabel(expiresAt) })}</p>
        )}
      </PublicHeader>
      {!items.length && (
        <EmptyState iconName="info" titleAs="h2" title={t("page.emptyTitle")} description={t("page.emptyBody")} />
      )}
      {items.map((item) => (
        <PackSection key={item.id} token={token} item={item} />
      ))}
    </>
  );
}
