/*
 * Shows the volunteers' applications as a list with views, filters and a drawer, and takes
 * decisions on one person or on all who are ticked. Every way to decide, be it a row's step, the
 * bar over the selection or the drawer, only sets `asked`; that opens the decision dialog, and
 * nothing is sent until it is confirmed. Above the list, a card tells whether people can apply,
 * and gives way once applications are coming in. The programme is read separately from the rows,
 * and what depends on it stays away until it has arrived.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { currentOf } from "@/kernel/lists/current-of";
import { linkAddressOf } from "@/kernel/shareable-address";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { NotedCell } from "@/kit/table/NotedCell";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { comma } from "@/kit/values/sentences";
import { collectionQuery } from "@/workspace/collection-rows";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useTickedRows } from "@/workspace/useTickedRows";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { volunteers, type Volunteer } from "../volunteers";
import { InviteReturningDialog } from "./InviteReturningDialog";
import { OrinReading } from "./OrinReading";
import { PendingShiftRequests } from "./PendingShiftRequests";
import { ProgrammeSettingsDialog } from "./ProgrammeSettingsDialog";
import { SendVolunteerLinksDialog } from "./SendVolunteerLinksDialog";
import { ShiftRequestsDialog } from "./ShiftRequestsDialog";
import { useVolunteerImport } from "./useVolunteerImport";
import { useVolunteerProgrammeActions, type VolunteerDecision } from "./useVolunteerProgrammeActions";
import { VolunteerApplicationDrawer } from "./VolunteerApplicationDrawer";
import { VolunteerDecisionDialog } from "./VolunteerDecisionDialog";
import { ACCEPTED } from "./volunteer-steps";
import { formStateOf, needsNobody, openedForm, programmeQuery, type Programme } from "./volunteering";

/**
 * The keys are the views' values and part of their translation keys, and their order is the order
 * of the views. "all" has undefined instead of a list, which lets every status through, even one
 * that no group names.
 */
const GROUPS: Record<string, string[] | undefined> = {
  undecided: ["applied", "shortlisted", "waitlisted"],
  accepted: ACCEPTED,
  declined: ["declined", "withdrew"],
  all: undefined,
};

/**
 * A row's steps follow this order. The bar over the selection reverses it, so that "accept" comes
 * last there, as the primary button.
 */
const DECISIONS = ["accept", "waitlist", "shortlist", "decline"] as const;

/**
 * False for somebody without a reading: an application that Orin was never asked about mustn't
 * keep the list polling.
 */
const isBeingRead = ({ reading }: Volunteer) => reading?.status === "reading";

/** Whom each decision still changes. */
const isDecided = (decision: VolunteerDecision, { status }: Volunteer) =>
  ({ accept: "confirmed", waitlist: "waitlisted", decline: "declined", shortlist: "shortlisted" })[decision] === status;

/**
 * Holds the rows as they were when the question was put, which `asDecidedOn` later compares with
 * the current ones.
 */
interface Asked {
  decision: VolunteerDecision;
  people: Volunteer[];
}

/** Who has applied, what Orin makes of it, and the decisions. */
export function ApplicationList() {
  const { t, dayLabel } = useVolunteeringLabels();
  const { eventId } = useWorkspace();
  const event = useOpenEvent();
  // Undefined until it has been read; until then the list has no secondary actions and no card
  // about the form.
  const programme = useQuery(programmeQuery(eventId)).data;
  const { rows, data } = useCollection(volunteers);
  // The result is dropped, because the call is made for its polling: it counts as busy as long as
  // one application is being read, and the rows themselves come from `useCollection`.
  usePolledQuery(collectionQuery(volunteers, eventId), { isBusy: (all) => all.some(isBeingRead) });
  const { decide, readNew } = useVolunteerProgrammeActions(eventId);
  const { selected, clear, ...selection } = useTickedRows(rows, ({ status }) => status);
  const imports = useVolunteerImport();
  const [asked, ask] = useState<Asked>();
  // One value for four dialogs, so no two of them are open together. "settings" and "returning"
  // also need the programme before they render.
  const [dialog, setDialog] = useState<"settings" | "links" | "requests" | "returning">();
  const close = () => setDialog(undefined);
  /** A corrected phone number doesn't stop a decision, and a colleague's decision does. */
  const asDecidedOn = (person: Volunteer) => {
    // With an unchanged status the newest row is passed on, including its current `version`. With
    // another status the row from the time of asking goes out, so the decision still carries what
    // the user saw.
    const now = currentOf(rows, person);
    return now.status === person.status ? now : person;
  };

  // Only applications that name at least one day count as unread; somebody with the status
  // "applied" but no days is left out.
  const unread = rows.filter(({ status, reading, days }) => status === "applied" && !reading && days.length > 0);
  /** Whoever opens the form shares its link next. */
  const [isJustOpened, setJustOpened] = useState(false);
  // While the rows are loading, `data?.length` is undefined and not 0, so an open form counts as
  // underway and the card doesn't flash up. Once the list is known to be empty the card shows,
  // since the link still has to be shared.
  const isUnderway = !!programme && formStateOf(programme, event) === "open" && !isJustOpened && data?.length !== 0;
  // The empty fallback only satisfies the type: both places that offer this check `formPath`
  // first.
  const copyFormLink = () =>
    void copyAndTell(linkAddressOf("volunteer-application", programme?.formPath ?? ""), t("form.linkCopied"));
  // Drops duplicates and sorts by the raw value, not by the label: "Gate", "Bar", "Gate" gives Bar
  // and Gate.
  const optionsOf = (values: string[], labelOf = (value: string) => value) =>
    [...new Set(values)].toSorted().map((value) => ({ value, label: labelOf(value) }));
  // Leaves out the decision that the person already has: somebody waitlisted is offered accept,
  // shortlist and decline.
  const stepsOf = (volunteer: Volunteer) =>
    DECISIONS.filter((decision) => !isDecided(decision, volunteer)).map((decision) => ({
      label: t(`decide.${decision}`),
      onClick: () => ask({ decision, people: [volunteer] }),
    }));

  return (
    <ListSection
      of={volunteers}
      title={t("title")}
      subtitle={t("subtitle")}
      above={
        <>
          {programme && !isUnderway && (
            <FormState {...{ eventId, programme, copyFormLink }} onOpen={() => setJustOpened(true)} />
          )}
          <PendingShiftRequests eventId={eventId} />
        </>
      }
      secondaryActions={
        programme && [
          unread.length > 0 && {
            label: t("orin.readNew", { count: unread.length }),
            startIcon: "sparkle",
            isLoading: readNew.isPending,
            // No ids are passed. `unread` settles whether the button shows and which number it
            // bears, not what is read.
            onClick: () => readNew.start(),
          },
          { label: t("actions.settings"), startIcon: "settings", onClick: () => setDialog("settings") },
          isUnderway &&
            programme.formPath && { label: t("actions.copyFormLink"), startIcon: "copy", onClick: copyFormLink },
          !needsNobody(event) && {
            label: t("actions.inviteReturning"),
            startIcon: "send",
            onClick: () => setDialog("returning"),
          },
          { label: t("actions.sendLinks"), startIcon: "link", onClick: () => setDialog("links") },
          { label: t("actions.requests"), startIcon: "calendar-2", onClick: () => setDialog("requests") },
        ]
      }
      {...imports}
      empty={{ iconName: "users", title: t("applications.emptyTitle"), hint: t("applications.emptyBody") }}
      noMatches={t("applications.emptyFiltered")}
      noneInView={t("applications.noneInView")}
      views={Object.entries(GROUPS).map(([value, statuses]) => ({
        value,
        label: t(`applications.groups.${value}`),
        has: ({ status }: Volunteer) => !statuses || statuses.includes(status),
        above: value === "accepted" && !!programme?.withoutPage && (
          <Callout iconName="info">
            {t("applications.withoutPage", { count: programme.withoutPage })}
            <Button size="sm" variant="tertiary" onClick={() => setDialog("links")}>
              {t("actions.sendLinks")}
            </Button>
          </Callout>
        ),
      }))}
      viewsParameter="group"
      searched={({ fullName, email, phone }) => [fullName, email, phone]}
      filters={[
        {
          name: "role",
          label: t("columns.roles"),
          any: t("applications.anyRole"),
          options: optionsOf(rows.flatMap(({ wantedRoles }) => wantedRoles)),
          valueOf: ({ wantedRoles }) => wantedRoles,
        },
        {
          name: "day",
          label: t("columns.days"),
          any: t("applications.anyDay"),
          options: optionsOf(
            rows.flatMap(({ days }) => days),
            dayLabel,
          ),
          valueOf: ({ days }) => days,
        },
        {
          name: "fit",
          label: t("orin.summary"),
          any: t("applications.anyFit"),
          options: [{ value: "strong", label: t("applications.strongOnly") }],
          // Somebody without a reading gets an empty string, which never equals "strong", the only
          // choice offered.
          valueOf: ({ reading }) => [reading?.fit ?? ""],
        },
      ]}
      selection={{ ...selection, labelOf: ({ fullName }) => t("applications.select", { name: fullName }) }}
      stepsOf={stepsOf}
      drawer={({ id }, { onClose }) => (
        <VolunteerApplicationDrawer
          eventId={eventId}
          volunteerId={id}
          // As the list has them, so that a second try after a lost answer is the same wish.
          onDecide={(decision, person) => ask({ decision, people: [currentOf(rows, person)] })}
          onClose={onClose}
        />
      )}
      columns={[
        {
          key: "fullName",
          title: t("hours.name"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          render: ({ fullName, email, fromInvite }) => (
            <NotedCell notes={email}>
              <span className="tw:mr-2 tw:font-medium tw:text-ink">{fullName}</span>
              {fromInvite && <Badge size="small" variant="orin" text={t("applications.fromInvite")} />}
            </NotedCell>
          ),
          // The cell also renders the email and a badge, so the bare name is given for copying.
          copyValueNormalizer: ({ fullName }) => fullName,
        },
        {
          key: "roles",
          title: t("columns.roles"),
          width: "minmax(140px, 2fr)",
          isMobileSummary: true,
          // The roles that somebody wished for come before the one they have. Joining no roles
          // gives an empty string, which is why `||` is needed here and `??` wouldn't fall
          // through.
          render: ({ wantedRoles, role, days }) => (
            <NotedCell notes={days.length > 0 && t("applications.days", { count: days.length })}>
              {wantedRoles.join(comma()) || role || "—"}
            </NotedCell>
          ),
        },
        {
          key: "reading",
          title: t("orin.summary"),
          width: "minmax(170px, 2fr)",
          render: ({ reading }) => (reading ? <OrinReading reading={reading} /> : "—"),
        },
        {
          key: "status",
          title: t("columns.status"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(120px, 1fr)",
          render: ({ status }) => <StatusBadge status={status} texts="eventVolunteering:status" />,
        },
      ]}
    >
      {selected.length > 0 && (
        <SelectionFrame
          aria-label={t("title")}
          count={t("applications.selected", { count: selected.length })}
          clearLabel={t("actions.clear")}
          onClear={clear}
        >
          {DECISIONS.toReversed().map((decision) => {
            // Each button concerns only those whom it would still change. With three ticked and
            // one of them confirmed, "accept" asks about two; with nobody left it is disabled.
            const people = selected.filter((volunteer) => !isDecided(decision, volunteer));
            return (
              <Button
                key={decision}
                size="sm"
                variant={decision === "accept" ? "primary" : "tertiary"}
                disabled={!people.length}
                onClick={() => ask({ decision, people })}
              >
                {t(`decide.${decision}`)}
              </Button>
            );
          })}
        </SelectionFrame>
      )}
      {asked && (
        <VolunteerDecisionDialog
          {...asked}
          onConfirm={async (answer) => {
            // The rows are compared now and not at the click, as they may have been refreshed
            // while the dialog was open. Ticks are cleared only after `decide` has succeeded, so a
            // failure that it throws leaves the selection in place for another try. They also go
            // after a decision on a single row.
            await decide({ ...asked, people: asked.people.map(asDecidedOn), ...answer });
            clear();
          }}
          onClose={() => ask(undefined)}
        />
      )}
      {programme && dialog === "settings" && <ProgrammeSettingsDialog {...{ eventId, programme }} onClose={close} />}
      {programme && dialog === "returning" && <InviteReturningDialog {...{ eventId, programme }} onClose={close} />}
      {dialog === "links" && <SendVolunteerLinksDialog eventId={eventId} onClose={close} />}
      {dialog === "requests" && <ShiftRequestsDialog eventId={eventId} onClose={close} />}
    </ListSection>
  );
}

/**
 * `onOpen` tells the list that the form was opened from this card; it fires at the click, not once
 * the form has been saved.
 */
interface FormStateProps {
  eventId: string;
  programme: Programme;
  copyFormLink: () => void;
  onOpen: () => void;
}

/** Whether people can apply, with the link that they need for it. */
function FormState({ eventId, programme, copyFormLink, onOpen }: FormStateProps) {
  const { t } = useVolunteeringLabels();
  const { saveProgramme } = useVolunteerProgrammeActions(eventId);
  const event = useOpenEvent();
  // Worked out by the same function and from the same event as in the list, so the card and the
  // list agree on whether the form is open.
  const state = formStateOf(programme, event);
  const isOpen = state === "open";
  return (
    <SurfaceCard className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
      <div className="tw:min-w-0">
        <p className="tw:font-medium">{t(`form.${state}`)}</p>
        {isOpen && <p className="tw:text-ink-soft">{t("form.openHint")}</p>}
      </div>
      {isOpen ? (
        programme.formPath && (
          <Button variant="tertiary" startIcon={<Icon name="copy" />} onClick={copyFormLink}>
            {t("actions.copyFormLink")}
          </Button>
        )
      ) : (
        <Button
          data-confirms
          disabled={needsNobody(event)}
          isLoading={saveProgramme.isPending}
          onClick={() => {
            // Has to be set by the time the saved programme comes back as open. Otherwise a form
            // with earlier applications would count as underway at once, and the card would vanish
            // before its link could be copied.
            onOpen();
            saveProgramme.start(openedForm(programme));
          }}
        >
          {t("actions.openApplications")}
        </Button>
      )}
    </SurfaceCard>
  );
}
