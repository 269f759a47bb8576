import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { CheckboxGroupField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import type { EventSponsor, SponsoredTicketType } from "../event-sponsors";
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
  const [chosen, setChosen] = useState<SponsoredTicketType>();
  const writes = sponsorWrites(eventId);
  const tie = useWrite({
    write: ({ id, sponsorIds }: SponsoredTicketType) => writes.tie(id, sponsorIds),
    refreshes: writes.refreshes,
    success: t("saved"),
  });
  const shown = sponsors.filter(({ hidden }) => !hidden);
  const namesOf = (test: (sponsor: EventSponsor) => boolean) => shown.filter(test).map(({ name }) => name);
  const everywhere = namesOf(({ showOnTickets }) => showOnTickets);
  const options = shown
    .filter(({ showOnTickets }) => !showOnTickets)
    .map(({ id, name }) => ({ value: id, label: name }));

  return (
    <Card title={t("title")} subtitle={t("hint")} data-walkthrough="event-sponsors-ticket-types">
      <ul className="tw:divide-y tw:divide-line">
        {ticketTypes.map((type) => {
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
          onSubmit={tie}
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
