/*
 * Puts a volunteer's own page together from two reads with the same token. TokenPage loads the
 * volunteering page, without which nothing is shown, and OwnPage then reads the shifts page as an
 * extra. Blocks that need only the first appear at once, and those fed by the second join them
 * when it has come and its link is active. The induction depends on both, because a test found in
 * the second replaces the plain confirmation.
 */
import { useQuery } from "@tanstack/react-query";
import { useParams } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import { myShiftsApi } from "@/people/my-shifts-api";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import { volunteeringApi, type VolunteerPage } from "@/people/volunteering-api";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { InductionCard } from "../shifts/InductionCard";
import { MyDocuments } from "../shifts/MyDocuments";
import { EventBlocks, OffersAndPlaces } from "../shifts/ShiftsBlock";
import { TokenPage } from "../TokenPage";
import { NotLoaded } from "./NotLoaded";
import { useVolunteerPortalActions } from "./useVolunteerPortalActions";
import { VolunteerDaySheet } from "./VolunteerDaySheet";
import { VolunteerOwnDocuments } from "./VolunteerOwnDocuments";
import { OpenShifts, OwnShifts } from "./VolunteerShifts";

/** A volunteer's own page: their shifts and those that they can pick, the induction, the day sheet and their papers. */
export function VolunteerPortalPage() {
  const { t } = useVolunteeringLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={volunteeringApi.view(token)}
      keepsLastPage
      texts={{
        loading: t("portal.loading"),
        failed: [t("portal.loadFailed")],
        notFound: [t("portal.notFound")],
        // The state picks the text; one without a text of its own gets the one for a revoked link.
        closed: ({ state, organiser }) => [
          t([`portal.${state}`, "portal.revoked"], { organiser: organiser?.name ?? "" }),
        ],
      }}
    >
      {(page) => <OwnPage token={token} page={page} />}
    </TokenPage>
  );
}

function OwnPage({ token, page }: { token: string; page: VolunteerPage }) {
  const { t, format } = useVolunteeringLabels();
  const { organiser, event, fullName, isAccepted, linkEndsAt, induction, days } = page;
  const link = useQuery(myShiftsApi.view(token));
  // Undefined while loading, after a failed first read and for a link that isn't active, so the
  // blocks below need just one test.
  const shifts = link.data?.state === "active" ? link.data.page : undefined;
  // Takes the first event whose induction allows the test now; if several do, the others aren't
  // used for the card below.
  const test = shifts?.events.find((each) => each.induction?.allowedActions.includes("take_test"));
  // The plain induction waits until the second read has ended, so that it isn't shown briefly and
  // then replaced by a test. A failed read counts as ended too, and the plain one then shows
  // beside the error. Open shifts are for accepted volunteers, while their own shifts and
  // documents show either way. The greeting uses the full name up to its first space.
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("portal.greeting", { name: fullName.split(" ")[0] })}
        facts={[t("portal.statusLine", { event: event.name })]}
      />
      {!isAccepted && <Callout>{t("portal.notAccepted")}</Callout>}
      {shifts && <OffersAndPlaces embedded token={token} page={shifts} />}
      <OwnShifts token={token} page={page} />
      {days.length > 0 && <VolunteerDaySheet token={token} days={days} />}
      <NotLoaded of={link} />
      {/* Where there is a test, reading alone doesn't do. */}
      {test?.induction ? (
        <InductionCard token={token} eventId={test.id} induction={test.induction} />
      ) : (
        induction && link.isFetched && <Induction token={token} induction={induction} />
      )}
      {isAccepted && <OpenShifts token={token} page={page} />}
      {shifts && <EventBlocks embedded token={token} page={shifts} />}
      {shifts && <MyDocuments embedded token={token} documents={shifts.documents} />}
      <VolunteerOwnDocuments token={token} documents={page.documents} />
      <footer className="tw:mt-auto tw:text-sm tw:text-ink-soft">
        {linkEndsAt && t("portal.footer", { date: format.moment(linkEndsAt, { dateStyle: "medium" }) })}
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}

interface InductionProps {
  token: string;
  /**
   * Null is ruled out by the type, so the caller has to test for an induction first.
   */
  induction: NonNullable<VolunteerPage["induction"]>;
}

function Induction({ token, induction: { briefing, hasDocument, doneAt } }: InductionProps) {
  const { t } = useVolunteeringLabels();
  // Renamed, as induction already stands for the data in the props.
  const { induction: confirm } = useVolunteerPortalActions(token);
  // Only a plain false stops this read. If hasDocument is missing, the document is asked for
  // anyway, but a failure then stays quiet, because NotLoaded below needs hasDocument to be set.
  const document = useQuery({ ...volunteeringApi.inductionDocument(token), enabled: hasDocument !== false });
  const address = toWebAddress(document.data?.url);
  // The button to confirm doesn't depend on the document, so somebody can confirm while it is
  // loading or has failed. Once doneAt is set, a note takes the button's place.
  return (
    <Card title={t("portal.induction")} contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-3">
      {briefing && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{briefing}</p>}
      {/* Ready before it is tapped: phones open no window for an address that comes later. */}
      {address && (
        <Button as="a" href={address} target="_blank" rel="noopener noreferrer" variant="tertiary">
          {t("portal.openDocument")}
        </Button>
      )}
      {hasDocument && <NotLoaded of={document} />}
      {doneAt ? (
        <Callout iconName="tick-circle">{t("portal.inductionDone")}</Callout>
      ) : (
        <Button isLoading={confirm.isPending} onClick={() => confirm.start()}>
          {t("portal.confirmInduction")}
        </Button>
      )}
    </Card>
  );
}
