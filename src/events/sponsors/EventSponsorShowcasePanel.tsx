/*
 * Shows an event's sponsor showcase to staff who have the feature, and a plain notice to everyone
 * else. One query feeds the sponsor list, the ticket type card and the dialog, so they all draw on
 * the same cached answer. The add button and the list both open the dialog through the state held
 * here. The ticket type card appears only if the event has ticket types.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { eventSponsorsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { eventSponsorsQuery } from "../event-sponsors";
import { SponsorDialog } from "./SponsorDialog";
import { SponsorList } from "./SponsorList";
import { TicketTypeSponsors } from "./TicketTypeSponsors";

interface Props {
  eventId: string;
  isAvailable: boolean;
  showStaffOnlyBadge: boolean;
}

export function EventSponsorShowcasePanel({ eventId, isAvailable, showStaffOnlyBadge }: Props) {
  const { t } = useTranslation("eventSponsors");
  // Without the feature the query stays idle, and the body shows the notice instead of a load
  // state.
  const showcase = useQuery({ ...eventSponsorsQuery(eventId), enabled: isAvailable });
  // Undefined means no dialog, {} a new sponsor, and an object with an id an existing one. The
  // list passes in the whole sponsor, but only its id is read: the dialog's sponsor is looked up
  // in the query data on each render. If it disappears from there, the id stays, so the dialog
  // still counts as an edit.
  const [edited, setEdited] = useState<{ id?: string }>();
  // Waits for the data, since the list and ticket type cards that carry walkthrough markers are
  // rendered only after loading.
  useWalkthrough(eventSponsorsWalkthrough, { enabled: isAvailable && showcase.isSuccess });

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      badge={showStaffOnlyBadge && <StaffOnlyBadge />}
      width="focused"
      walkthroughId="event-sponsors-intro"
      actions={
        isAvailable && (
          <Button startIcon={<Icon name="plus" />} data-walkthrough="event-sponsors-add" onClick={() => setEdited({})}>
            {t("add")}
          </Button>
        )
      }
    >
      {isAvailable ? (
        <LoadState
          of={showcase}
          isEmpty={({ sponsors }) => sponsors.length === 0}
          empty={<EmptyState iconName="promotions" title={t("empty.title")} description={t("empty.text")} />}
        >
          {({ sponsors, ticketTypes, shownLimit }) => (
            <>
              {sponsors.filter(({ hidden }) => !hidden).length > shownLimit && (
                <Callout iconName="warning">{t("overLimit", { limit: shownLimit })}</Callout>
              )}
              <SponsorList eventId={eventId} sponsors={sponsors} onEdit={setEdited} />
              {ticketTypes.length > 0 && <TicketTypeSponsors {...{ eventId, sponsors, ticketTypes }} />}
            </>
          )}
        </LoadState>
      ) : (
        <Callout>{t("notAvailable")}</Callout>
      )}
      {edited && (
        <SponsorDialog
          eventId={eventId}
          sponsorId={edited.id}
          sponsor={showcase.data?.sponsors.find(({ id }) => id === edited.id)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
