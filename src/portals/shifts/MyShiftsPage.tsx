/*
 * Opens somebody's shifts page from the token in the route. TokenPage reads the link and shows the
 * texts for loading, failure and closed links; once there is a page, MyShifts lays out its parts
 * in order, from offers down to documents. The parts that act on something get the token passed
 * along, while MyHours only displays what the page already holds.
 */
import { useParams } from "react-router";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { myShiftsApi, type MyShiftsPage as Page } from "@/people/my-shifts-api";
import { useHoursLabels } from "@/people/useHoursLabels";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useTeamWord } from "@/people/useTeamWord";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { MyDocuments } from "./MyDocuments";
import { EventBlocks, OffersAndPlaces } from "./ShiftsBlock";
import { TeamHours } from "./TeamHours";

/** The page of somebody who works on shifts: what they are offered, where they are expected, and what they have worked. */
export function MyShiftsPage() {
  const { t } = usePeopleLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={myShiftsApi.view(token)}
      keepsLastPage
      texts={{
        loading: t("mine.loading"),
        failed: [t("mine.loadFailed")],
        notFound: [t("mine.notFound")],
        // The keys are tried in order: a state with its own text uses that, and any other reads as
        // revoked. The organiser can be unknown here, and an empty name then fills the gap.
        closed: ({ state, organiser }) => [t([`mine.${state}`, "mine.revoked"], { organiser: organiser?.name ?? "" })],
      }}
    >
      {(page) => <MyShifts token={token} page={page} />}
    </TokenPage>
  );
}

/**
 * The greeting has a form without a name, for a person whose first name is empty.
 */
function MyShifts({ token, page }: { token: string; page: Page }) {
  const { t } = usePeopleLabels();
  const { organiser, person } = page;
  // The hours card is left out when there are no hours. For TeamHours only an explicit false
  // counts: an event whose isLead is true, or not known, gets its block, and the value is passed
  // on so that TeamHours can tell these apart.
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={person.firstName ? t("mine.greeting", { name: person.firstName }) : t("mine.greetingNoName")}
        facts={[t("mine.intro", { organiser: organiser?.name ?? "" })]}
      />
      <OffersAndPlaces token={token} page={page} />
      {page.hours.length > 0 && <MyHours hours={page.hours} />}
      {page.events.map(
        ({ id, isLead }) => isLead !== false && <TeamHours key={id} {...{ token, isLead }} eventId={id} />,
      )}
      <EventBlocks token={token} page={page} />
      <MyDocuments token={token} documents={page.documents} />
      <footer className="tw:mt-auto tw:text-sm tw:text-ink-soft">
        {t("mine.footer")}
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}

/**
 * One row for each assignment, with the place of work and the time worked beneath it.
 */
function MyHours({ hours }: Pick<Page, "hours">) {
  const { t, shiftWhen, duration, change } = useHoursLabels();
  const teamWord = useTeamWord();
  // Empty parts of the first note are dropped, so no separator stands alone. Time is shown as soon
  // as somebody has checked in, even at 0 minutes, or when minutes are recorded without a
  // check-in; with neither, the row says that they weren't in. An adjustment is added in either
  // direction, and only 0 is left out. The badge prefers this page's own wording for a state and
  // otherwise takes the general one.
  return (
    <Card title={t("mine.title")} subtitle={t("mine.hint")}>
      <RecordList>
        {hours.map((line) => (
          <RecordRow
            key={line.assignmentId}
            isStacked
            title={shiftWhen(line)}
            notes={[
              [line.eventName, teamWord(line.department), line.role].filter(Boolean).join(" · "),
              <span key="worked" className="tw:text-ink">
                {line.checkedIn || line.totalMinutes ? duration(line.totalMinutes) : t("mine.notIn")}
                {line.adjustmentMinutes !== 0 && ` · ${t("mine.changed", { change: change(line.adjustmentMinutes) })}`}
              </span>,
            ]}
          >
            <StatusBadge
              status={line.state}
              size="small"
              text={t([`mine.states.${line.state}`, `states.${line.state}`])}
            />
          </RecordRow>
        ))}
      </RecordList>
    </Card>
  );
}
