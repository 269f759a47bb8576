/*
 * Shows which sponsors' logos each ticket type carries and lets staff choose them for one type at
 * a time. Sponsors shown on tickets in general count for every type, so they are named in each row
 * but not offered as choices. Choosing opens a form on the clicked ticket type, and saving first
 * reads the showcase afresh so that the edit is applied to the current selection.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { CheckboxGroupField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { eventSponsorsQuery, type EventSponsor, type SponsoredTicketType } from "../event-sponsors";
import { sponsorWrites } from "./sponsor-writes";

interface Props {
  eventId: string;
  sponsors: EventSponsor[];
  ticketTypes: SponsoredTicketType[];
}

/** Which logos each ticket type carries. */
export function TicketTypeSponsors({ eventId, sponsors, ticketTypes }: Props) {
  const { t } = useTranslation("eventSponsors", { keyPrefix: "ticketTypes" });
  const format = useFormat();
  // Holds the ticket type as it was when clicked. It provides the form's initial values and keeps
  // the dialog open until it is cleared.
  const [chosen, setChosen] = useState<SponsoredTicketType>();
  const writes = sponsorWrites(eventId);
  const tie = useWrite({
    // The write replaces the type's whole list of sponsors, so sending the form's values alone
    // could undo a change made elsewhere since the form was opened.
    async write({ values, saved }: Record<"values" | "saved", SponsoredTicketType>) {
      // A staleTime of 0 makes fetchQuery ask the server even if the cached showcase still counts
      // as fresh.
      const stored = await queryClient.fetchQuery({ ...eventSponsorsQuery(eventId), staleTime: 0 });
      // If the ticket type is no longer in the answer, the values the form started from serve as
      // the current ones.
      const now = stored.ticketTypes.find(({ id }) => id === values.id) ?? saved;
      return writes.tie(values.id, withEdits(now, saved, values).sponsorIds);
    },
    refreshes: writes.refreshes,
    success: t("saved"),
  });
  // Hidden sponsors are left out of the names and the choices alike, even if a ticket type still
  // lists their ids.
  const shown = sponsors.filter(({ hidden }) => !hidden);
  const namesOf = (test: (sponsor: EventSponsor) => boolean) => shown.filter(test).map(({ name }) => name);
  const everywhere = namesOf(({ showOnTickets }) => showOnTickets);
  // Only sponsors not already on all tickets can be chosen. If none are left, the choose buttons
  // are disabled.
  const options = shown
    .filter(({ showOnTickets }) => !showOnTickets)
    .map(({ id, name }) => ({ value: id, label: name }));

  return (
    <Card title={t("title")} subtitle={t("hint")} data-walkthrough="event-sponsors-ticket-types">
      <ul className="tw:divide-y tw:divide-line">
        {ticketTypes.map((type) => {
          // Names follow the order of the sponsors, not that of type.sponsorIds. With A on all
          // tickets and ids [C, B], sponsors ordered A, B, C read as A, B and C.
          const names = namesOf(({ id, showOnTickets }) => showOnTickets || type.sponsorIds.includes(id));
          return (
            <li key={type.id} className="tw:flex tw:items-center tw:gap-3 tw:py-2">
              <div className="tw:grid tw:min-w-0 tw:grow tw:gap-x-3 tw:sm:grid-cols-[1fr_2fr]">
                <span className="tw:font-medium">{type.name}</span>
                <span className="tw:text-ink-soft">{names.length > 0 ? format.and(names) : t("none")}</span>
              </div>
              <Button
                variant="tertiary"
                size="xs"
                className="tw:shrink-0"
                aria-label={t("chooseFor", { name: type.name })}
                disabled={options.length === 0}
                onClick={() => setChosen(type)}
              >
                {t("choose")}
              </Button>
            </li>
          );
        })}
      </ul>
      {chosen && (
        <FormDialog
          title={t("chooseFor", { name: chosen.name })}
          initialValues={chosen}
          onSubmit={(values, { saved }) => tie({ values, saved })}
          onClose={() => setChosen(undefined)}
        >
          <CheckboxGroupField
            name="sponsorIds"
            label={t("sponsors")}
            hint={everywhere.length > 0 ? t("everywhere", { names: format.and(everywhere) }) : undefined}
            options={options}
          />
        </FormDialog>
      )}
    </Card>
  );
}
