/*
 * Takes the token from the address, loads the trader's page with it and lays out the cards.
 * TokenPage shows loading, failure and closed links; once there is a page, Portal gets it together
 * with the token and passes both on. Portal also works out one standing for the badge, and
 * StillToDo collects what is open from several parts of the page. Its links jump to the cards by
 * id, so the `card` of a task and the id of that card must be changed together.
 */
import { useParams } from "react-router";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { TraderInvoiceLines } from "@/site/TraderInvoiceLines";
import { isTrading, papersToChase } from "@/site/traders";
import { useTraderLabels, useVendorLabels } from "@/site/useTraderLabels";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { Certificates, TradingTerms } from "./TraderPapers";
import { LoadInTime, Products, TraderDetails } from "./TraderOwnCards";
import { TraderPortalSections } from "./TraderPortalSections";
import { papersHoldUntil, traderLinkQuery, type TraderCardProps, type TraderPage } from "./trader-link";

/** Somebody who trades at an event, or has asked to, keeps the event team up to date. */
export function TraderPortalPage() {
  const { t } = useVendorLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={traderLinkQuery(token)}
      keepsLastPage
      width={760}
      closedIcon="link"
      texts={{
        loading: t("portalPage.loading"),
        failed: [t("portalPage.loadFailed")],
        notFound: [t("portalPage.closed.not_found.title"), t("portalPage.closed.not_found.body")],
        // The state is part of the text's key, so a new state needs a title and both bodies. The
        // named body is used once the organiser has a name; the event's name may still be absent
        // and is then left blank.
        closed: ({ state, organiser, event }) => [
          t(`portalPage.closed.${state}.title`),
          organiser?.name
            ? t(`portalPage.closed.${state}.bodyNamed`, { organiser: organiser.name, event: event?.name ?? "" })
            : t(`portalPage.closed.${state}.body`),
        ],
      }}
    >
      {(page) => <Portal token={token} page={page} />}
    </TokenPage>
  );
}

function Portal({ token, page }: TraderCardProps) {
  const { t, vendorsT, day } = useTraderLabels();
  const { organiser, event, trader, readOnly } = page;
  // Chooses between the two read-only sentences: one for a trader who is out, one for a page that
  // can't be changed for another reason.
  const hasLeft = ["declined", "withdrawn"].includes(trader.status);
  // A place on the waiting list is settled for the badge, but such a trader hasn't left, so it
  // stays apart from the line above.
  const isSettled = hasLeft || trader.status === "waitlisted";
  // A settled status is shown under its own name, and the rest come down to two: "withdrawn" stays
  // "withdrawn", while "applied" becomes "waiting" unless the trader already counts as trading. On
  // a read-only page the badge is shown for settled standings and hidden for these two, so a
  // cancelled event doesn't still promise a place.
  const standing = isSettled ? trader.status : isTrading(trader) ? "approved" : "waiting";
  const cards = { token, page };
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={vendorsT("portalPage.title", { event: event.name })}
        facts={[trader.businessName, day(event.date), event.venueName]}
      >
        {(isSettled || !readOnly) && (
          <StatusBadge status={standing} text={t(`portal.dates.status.${standing}`)} className="tw:self-start" />
        )}
      </PublicHeader>
      {readOnly ? (
        <Callout>{vendorsT(hasLeft ? "portalPage.readOnly" : "portalPage.noChanges")}</Callout>
      ) : (
        <StillToDo page={page} />
      )}
      <LoadInTime {...cards} />
      {page.invoices.length > 0 && (
        <Card id="invoices" title={t("views.invoices")}>
          <TraderInvoiceLines invoices={page.invoices} />
        </Card>
      )}
      <TraderPortalSections {...cards} />
      <TradingTerms {...cards} />
      <Certificates {...cards} />
      <Products {...cards} />
      <TraderDetails {...cards} />
      <footer className="tw:mt-auto">
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}

/** What the event team waits for. */
function StillToDo({ page }: { page: TraderPage }) {
  const { vendorsT: t, money, invoicePurpose } = useTraderLabels();
  const { trader, event, invoices, loadInSlots, loadInSlotId, contract, certificates } = page;
  // A trader without a place is asked for nothing, even if the page holds open invoices or papers.
  if (!isTrading(trader)) return null;
  // Conditions that don't hold leave false in the list, which the filter at the end removes. The
  // time of acceptance is compared with null itself: without a contract the left side is
  // undefined, and no task appears. One open invoice and two papers owed make three entries, in
  // the order of the spreads.
  const tasks = [
    ...invoices
      .filter(({ status }) => status === "open")
      .map((invoice) => ({
        card: "invoices",
        text: labelled(invoicePurpose(invoice), money(invoice.amountCents, invoice.currency)),
      })),
    loadInSlots.length > 0 && !loadInSlotId && { card: "load-in", text: t("portalPage.toDo.loadIn") },
    contract?.acceptedAt === null && { card: "terms", text: t("portalPage.toDo.terms") },
    ...papersToChase(certificates, papersHoldUntil(event)).map(({ label }) => ({
      card: "certificates",
      text: t("portalPage.toDo.certificate", { label }),
    })),
  ].filter((task) => !!task);
  // Without this the callout would stand there with a title over an empty list.
  if (!tasks.length) return null;
  return (
    <Callout>
      <p>{t("portalPage.toDo.title")}</p>
      <ul className="tw:list-disc tw:pl-5 tw:pointer-coarse:leading-10">
        {tasks.map(({ card, text }) => (
          <li key={text}>
            <a href={`#${card}`}>{text}</a>
          </li>
        ))}
      </ul>
    </Callout>
  );
}
