/*
 * Shows two paged lists in dialogs: the people inside a zone, and the scans of one person's pass.
 * Both take the event and its timezone from useOpenEvent and hand a query to RowPages. Neither
 * opens the other: PeopleDialog reports the chosen person through onOpenPerson, and the parent
 * decides what comes next.
 */
import { RowPages } from "@/promoters/RowPages";
import { useDesksLabels } from "@/desks/useDesksLabels";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { useNow } from "@/kit/status/useNow";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { sectionAddress } from "@/workspace/sections";
import { insideQuery, movementsQuery, SITE, type GateMovement, type GateZone, type OnSitePerson } from "./on-site";

const PAGE_SIZE = 25;

interface PeopleDialogProps {
  zone: GateZone;
  /** Only the people of this one. */
  group?: { key: string; name: string };
  onOpenPerson: (person: OnSitePerson) => void;
  onClose: () => void;
}

/** Who is inside a zone now. */
export function PeopleDialog({ zone, group, onOpenPerson, onClose }: PeopleDialogProps) {
  const { id: eventId, timezone } = useOpenEvent();
  const { t, format } = useDesksLabels();
  const atEvent = { timeZone: timezone || undefined };
  // The present day in the event's timezone, formatted exactly as in timeLabel so that the two
  // texts can be compared.
  const today = format.day(new Date(useNow(60_000)), atEvent);
  // Somebody in since today gets the clock time alone. An earlier day adds the date, so that last
  // night's 21:40 is not read as today's.
  const timeLabel = (at: string) =>
    (format.day(at, atEvent) === today ? format.momentClock : format.shortMoment)(at, atEvent);
  // The whole site is told by its id because a zone's name can be null. Any other zone without a
  // name leaves the place blank.
  const place = zone.id === SITE ? t("onSite.site") : (zone.name ?? "");
  const title = group ? t("people.titleGroup", { zone: place, group: group.name }) : t("people.title", { zone: place });
  return (
    <BaseModal isOpen size="md" title={title} onClose={onClose}>
      <RowPages
        aria-label={title}
        source={insideQuery(eventId, zone.id, group?.key)}
        pageSize={PAGE_SIZE}
        failedTitle={t("errors.loadTitle")}
        empty={<EmptyState iconName="users" title={t("people.emptyTitle")} description={t("people.emptyBody")} />}
        getRowId={({ passId }) => passId}
        columns={[
          {
            key: "personName",
            title: t("people.name"),
            width: "minmax(200px, 3fr)",
            render: ({ passId, personName, role, organisation, since }) => (
              <NotedCell notes={[role, organisation, t("people.since", { time: timeLabel(since) })]}>
                <RowLink to={sectionAddress(eventId, "passes", { pass: passId })}>{personName}</RowLink>
              </NotedCell>
            ),
          },
          {
            key: "movements",
            title: t("people.movements"),
            isMobileSummary: true,
            // The visible text is the same in each row, so the aria-label carries the person's
            // name to tell the buttons apart.
            render: (person) => (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={t("movements.title", { name: person.personName })}
                onClick={() => onOpenPerson(person)}
              >
                {t("people.movements")}
              </Button>
            ),
          },
        ]}
      />
    </BaseModal>
  );
}

interface MovementsDialogProps {
  /**
   * The id finds the scans and the name fills the title; the rest of an OnSitePerson is not
   * needed.
   */
  person: Pick<OnSitePerson, "passId" | "personName">;
  onClose: () => void;
}

/** Each scan of somebody's pass at a gate, the latest first. */
export function MovementsDialog({ person, onClose }: MovementsDialogProps) {
  const { id: eventId, timezone } = useOpenEvent();
  const { t, dateTimeLabel, refusalLabel, zoneLabel } = useDesksLabels(timezone || undefined);
  const title = t("movements.title", { name: person.personName });

  // A name goes before the kind of actor: "Loading bay" with desk_link gives the byLink text, and
  // a name with another kind gives the plain one. Without a name only orin has a text, and the
  // result is otherwise false in place of a note.
  function byWhom({ actorKind, byName }: GateMovement): string | false {
    if (byName) return t(actorKind === "desk_link" ? "movements.byLink" : "movements.by", { name: byName });
    return actorKind === "orin" && t("movements.byOrin");
  }
  return (
    <BaseModal isOpen size="md" title={title} onClose={onClose}>
      <RowPages
        aria-label={title}
        source={movementsQuery(eventId, person.passId)}
        pageSize={PAGE_SIZE}
        failedTitle={t("errors.loadTitle")}
        empty={
          <EmptyState iconName="clock-2" title={t("movements.emptyTitle")} description={t("movements.emptyBody")} />
        }
        getRowId={({ id }) => id}
        columns={[
          {
            key: "at",
            title: t("people.movements"),
            // The text's key is joined from result and direction, such as movements.overridden.in,
            // so a new value of either needs its own text. Zone and reason are passed whichever
            // text is picked.
            render: (movement) => (
              <NotedCell
                notes={[
                  dateTimeLabel(movement.at),
                  byWhom(movement),
                  movement.overrideReason && t("movements.reason", { reason: movement.overrideReason }),
                ]}
              >
                <span className="tw:font-medium tw:text-ink">
                  {t(`movements.${movement.result}.${movement.direction}`, {
                    zone: zoneLabel({ name: movement.zoneName }),
                    reason: refusalLabel(movement.refusalCode),
                  })}
                </span>
              </NotedCell>
            ),
          },
        ]}
      />
    </BaseModal>
  );
}
