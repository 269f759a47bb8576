/*
 * Shows the page behind an advance link, from the token in the address to the single parts. The
 * token picks the query, TokenPage shows the texts for a link that is loading, failed, unknown or
 * closed, and a loaded page goes to Portal, which hands the same token and page on to its parts.
 * Status stands above the sections and leads to one of them by the element id that SectionEditor
 * and TravelParty put on their cards. A sign-off takes the invitation away, while the contracts
 * stay.
 */
import { useParams } from "react-router";
import { useAdvancingLabels } from "@/artists/useAdvancingLabels";
import { useContractsLabels } from "@/artists/useContractsLabels";
import { useFormat } from "@/kernel/format/useFormat";
import { reveal } from "@/kit/browser/reveal";
import { Callout } from "@/kit/status/Callout";
import { useToday } from "@/kit/status/useNow";
import { ContractSigningCard } from "../contract/ContractSigningCard";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { advanceLinkQuery, type AdvancePage, type PortalPartProps } from "./advance-link";
import { Allowances } from "./Allowances";
import { FilesForOrin } from "./FilesForOrin";
import { InviteTeammate } from "./InviteTeammate";
import { sectionElementId, SectionEditor } from "./SectionEditor";
import { TravelParty } from "./TravelParty";
import { usePortalContractActions } from "./useAdvancePortalActions";

/** An act's team fills in what the event needs before the show. */
export function AdvancePortalPage() {
  const { t } = useAdvancingLabels();
  // The router types a parameter as possibly undefined, so the default keeps the token a plain
  // string for the query and for Portal.
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={advanceLinkQuery(token)}
      keepsLastPage
      width={760}
      closedIcon="link"
      texts={{
        loading: t("portal.loading"),
        failed: [t("portal.loadFailed")],
        notFound: [t("portal.closed.not_found.title"), t("portal.closed.not_found.body")],
        // The state becomes part of the key, so each state that a closed link can have needs a
        // title, a body and a bodyNamed among the texts. bodyNamed is taken when the organiser is
        // known; the event may be absent even then.
        closed: ({ state, organiser, event }) => [
          t(`portal.closed.${state}.title`),
          organiser
            ? t(`portal.closed.${state}.bodyNamed`, { organiser: organiser.name, event: event?.name })
            : t(`portal.closed.${state}.body`),
        ],
      }}
    >
      {(page) => <Portal token={token} page={page} />}
    </TokenPage>
  );
}

/** The section that asks who travels stands with the travel party itself. */
const PARTY = "travel_party";

/**
 * Expects a loaded page and keeps no state of its own, so a newer page given by TokenPage shows at
 * once in all the parts.
 */
function Portal({ token, page }: PortalPartProps) {
  const { t, formatDate } = useAdvancingLabels();
  const format = useFormat();
  const today = useToday();
  const { event, performer, collaborator, advance, sections, link } = page;
  const organiser = page.organiser?.name ?? "";
  // dueDate is text, so the days are compared as strings, which needs the year first on both
  // sides. On the due day itself the sentence still shows; a day later the entry is false, and
  // filter(Boolean) drops it before the join.
  const greeting = [
    t("portal.greeting", { name: collaborator.name, organiser }),
    // An act that is booked late is asked after the usual day.
    advance.dueDate >= today && t("portal.dueBy", { date: formatDate(advance.dueDate) }),
  ];
  // Undefined when the page has no such section. The filter below then leaves nothing out, and
  // TravelParty gets no editor inside. When there is one, it is left out of the list so that it
  // isn't shown twice.
  const partySection = sections.find(({ key }) => key === PARTY);
  return (
    <>
      <PublicHeader
        organiser={page.organiser}
        title={t("portal.title", { performer: performer.name })}
        facts={[event.name, formatDate(performer.performanceAt || event.date, true), event.venueName]}
      >
        <p className="tw:wrap-anywhere">{greeting.filter(Boolean).join(" ")}</p>
      </PublicHeader>
      <Status page={page} organiser={organiser} />
      {sections
        .filter((section) => section !== partySection)
        .map((section) => (
          <SectionEditor key={section.key} token={token} page={page} section={section} />
        ))}
      <Allowances token={token} page={page} />
      <TravelParty token={token} page={page}>
        {partySection && <SectionEditor isInside token={token} page={page} section={partySection} />}
      </TravelParty>
      <FilesForOrin token={token} page={page} />
      {!advance.signedOff && <InviteTeammate token={token} />}
      <Contracts token={token} page={page} />
      <footer className="tw:mt-auto tw:text-sm tw:text-ink-soft">
        {link.expiresAt && t("portal.footer", { date: format.day(link.expiresAt) })}
      </footer>
    </>
  );
}

/**
 * Does nothing when no element has the id, as the keys come from stillNeeded and not from the
 * sections on the page. The focus moves with preventScroll, because the browser would otherwise
 * jump there at once and spoil the smooth scroll after it.
 */
function goTo(sectionKey: string): void {
  const section = document.getElementById(sectionElementId(sectionKey));
  if (!section) return;
  reveal(section);
  section.querySelector("button")?.focus({ preventScroll: true });
  section.scrollIntoView({ behavior: "smooth" });
}

function Status({ page, organiser }: { page: AdvancePage; organiser: string }) {
  const { t, sectionLabel } = useAdvancingLabels();
  const { advance, stillNeeded, performer } = page;
  // The sign-off wins: with two sections still needed and signedOff true, the text is the one
  // about the sign-off, and no list of things to do appears.
  if (advance.signedOff || !stillNeeded.length)
    return (
      <Callout role="status" iconName="tick-circle">
        {advance.signedOff ? t("portal.signedOff", { organiser }) : t("portal.allDone")}
      </Callout>
    );
  return (
    <Callout role="status">
      <p>{t("portal.stillNeeded")}</p>
      <ul className="tw:list-disc tw:pl-5 tw:pointer-coarse:leading-10">
        {stillNeeded.map(({ key, label }) => (
          <li key={key}>
            <button type="button" className="tw:underline" onClick={() => goTo(key)}>
              {sectionLabel({ sectionKey: key, label }, performer.kind)}
            </button>
          </li>
        ))}
      </ul>
    </Callout>
  );
}

/**
 * Takes no notice of the sign-off, so a contract can still be signed or declined on an advance
 * that is closed for editing.
 */
function Contracts({ token, page: { contracts, organiser } }: PortalPartProps) {
  const { t } = useContractsLabels();
  const { sign, decline } = usePortalContractActions(token);
  // Stands after the hooks, which React needs in the same order at each render. Without contracts
  // the heading goes too.
  if (!contracts.length) return null;
  return (
    <section className="tw:flex tw:flex-col tw:gap-4">
      <h2 className="tw:text-xl tw:font-semibold">{t("signing.portalTitle")}</h2>
      {contracts.map((contract) => (
        <ContractSigningCard
          key={contract.id}
          contract={contract}
          organiserName={organiser?.name ?? ""}
          onSign={(signing) => sign({ contract, ...signing })}
          onDecline={(reason) => decline({ contract, reason })}
        />
      ))}
    </section>
  );
}
