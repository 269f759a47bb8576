/*
 * Lists the event's sponsors, with their own form, the progress of their deliverables and a step
 * that turns those into tasks. The viewer's right to place sponsors decides on the link to the
 * arranging page, the column of places and a part of the form, while the workspace's permissions
 * decide on the tasks. The shared list hands over loosely typed rows, which are cast to sponsors
 * wherever their fields are read. The task dialog belongs to a hook and is rendered inside the
 * list.
 */
import { useTranslation } from "react-i18next";
import { SponsorForm } from "@/artists/SponsorForm";
import { isHiddenSponsor } from "@/events/event-sponsors";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { isStaffOnly, may } from "@/kernel/roles/rights";
import { Badge } from "@/kit/badges/Badge";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { SponsorRecord } from "../sponsors";
import { EventList } from "./EventList";
import type { AnyRow } from "./plans";
import { DeliverablesList, DeliverablesProgress } from "./SponsorDeliverables";
import { useDeliverableTasks } from "./useDeliverableTasks";

/**
 * Only changes the type and checks nothing at run time, so it holds just for rows of the
 * `sponsors` list.
 */
const asSponsor = (row: AnyRow) => row as unknown as SponsorRecord;

/** Who supports the event, and what they were promised for it. */
export function SponsorsSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "sponsors" });
  const { t: listT } = useTranslation("eventManagement", { keyPrefix: "lists.sponsors" });
  const { eventId, permissions } = useWorkspace();
  const { viewer } = useFrameNavigation();
  const hasPlacement = may(viewer, "event.sponsors");
  const tasks = useDeliverableTasks();

  // A place that isn't switched on stays in the array as false or null, and the column skips it
  // when it draws the badges. A hidden sponsor gets no places, whatever its two switches say.
  function places(sponsor: SponsorRecord): (string | false | null)[] {
    if (isHiddenSponsor(sponsor)) return [];
    const { showOnTickets, showOnEventPage } = sponsor;
    return [showOnTickets && t("display.badgeTickets"), showOnEventPage && t("display.badgeEventPage")];
  }

  return (
    <EventList
      list="sponsors"
      secondaryActions={[
        hasPlacement && {
          label: t("display.arrange"),
          startIcon: isStaffOnly(viewer, "event.sponsors") ? <StaffOnlyBadge variant="icon" /> : "sorting-arrows",
          to: `/event/${eventId}/sponsors`,
          isFolded: true,
        },
      ]}
      form={(row, { onClose }) => (
        <SponsorForm sponsor={row && asSponsor(row)} hasPlacement={hasPlacement} onClose={onClose} />
      )}
      stepsOf={(row) => [
        permissions.canManageTasks &&
          asSponsor(row).activationDeliverables.length > 0 && {
            label: t("deliverableTasks.action"),
            // Offered only to those who may manage tasks, and only when at least one deliverable
            // exists, so `create` isn't called from here with an empty list.
            onClick: () => tasks.create(asSponsor(row)),
          },
      ]}
      moreColumns={[
        {
          key: "activationDeliverables",
          title: listT("deliverables"),
          width: "minmax(150px, 1fr)",
          render: (row) => <DeliverablesProgress of={asSponsor(row).activationDeliverables} />,
        },
        ...(hasPlacement
          ? [
              {
                key: "shows",
                title: listT("shows"),
                width: "minmax(150px, 1.5fr)",
                // The text is also the badge's key, so the two places need different wording in
                // each language.
                render: (row: AnyRow) => (
                  <span className="tw:flex tw:flex-wrap tw:gap-1">
                    {places(asSponsor(row)).map((text) => text && <Badge key={text} size="small" text={text} />)}
                  </span>
                ),
              },
            ]
          : []),
      ]}
      getExpandedContent={(row) => {
        const { activationDeliverables } = asSponsor(row);
        return activationDeliverables.length ? <DeliverablesList of={activationDeliverables} /> : null;
      }}
    >
      {tasks.dialog}
    </EventList>
  );
}
