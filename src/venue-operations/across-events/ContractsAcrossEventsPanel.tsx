/*
 * Shows a brand's contracts from across its events, filtered by status and loaded in portions. The
 * chosen tab sets the filter of the query, whose rows fill the list, and each row leads to the
 * contracts of its event.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { CONTRACT_LOOKS } from "@/artists/contracts";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useVenueWork } from "../work/venue-work";
import { contractsQuery, eventContractsPath } from "./contracts";

/**
 * The keys are the values that the status filter takes, the values the last part of the tabs' text
 * keys: fully_signed is labelled by hub.filters.signed.
 */
const FILTERS = { open: "open", fully_signed: "signed", all: "all" } as const;

export function ContractsAcrossEventsPanel() {
  const { t } = useTranslation("eventContracts");
  // A fee of null gives no amount in the notes, while a fee of 0 is still written as money,
  // because the check is against null and not for a truthy value.
  const { money } = useFormat();
  // Two events can have the same name, so the name to show is worked out with the event's id.
  const nameOf = useDistinctNames();
  // The list starts with open contracts, and the same status filter marks the selected tab.
  const contracts = useShowMore(contractsQuery(useVenueWork().brandId), { filters: { status: "open" } });
  return (
    <Card
      title={t("hub.contractsTitle")}
      rightAction={
        <TabsGroup
          aria-label={t("contracts.filters.label")}
          selectedValue={contracts.filters.status}
          onChange={(status) => contracts.setFilters({ status })}
          tabs={Object.entries(FILTERS).map(([value, name]) => ({ value, label: t(`hub.filters.${name}`) }))}
        />
      }
    >
      <LoadState
        of={contracts}
        failedTitle={t("errors.load")}
        empty={<p className="tw:text-ink-soft">{t("hub.contractsEmpty")}</p>}
      >
        {(rows) => (
          <>
            <RecordList>
              {rows.map(({ id, counterpartyName, eventId, eventName, kind, feeCents, currency, status }) => (
                <RecordRow
                  key={id}
                  title={counterpartyName}
                  notes={[
                    nameOf({ id: eventId, displayName: eventName }),
                    t(`kinds.${kind}`, kind),
                    feeCents !== null && money(feeCents, currency),
                  ]}
                >
                  <StatusBadge status={status} texts="eventContracts:status" exceptions={CONTRACT_LOOKS} />
                  <Button as={Link} to={eventContractsPath(eventId)} size="sm" variant="tertiary">
                    {t("hub.open")}
                  </Button>
                </RecordRow>
              ))}
            </RecordList>
            <ShowMoreButton of={contracts} label={t("hub.more")} />
          </>
        )}
      </LoadState>
    </Card>
  );
}
