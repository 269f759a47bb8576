/*
 * Shows how a contract stands, a single signature, and the contract's past. The first part
 * compares the event day kept in the contract's document with the event's present start and warns
 * when they differ. For a fully signed contract it first looks for an amendment that has the
 * present day, which takes the event's contract list and then the single contracts that come into
 * question. Texts are built as lists whose falsy entries drop out.
 */
import { useQueries, useQuery } from "@tanstack/react-query";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { CONTRACT_LOOKS, contractQuery, contractsQuery, type Contract, type ContractSignature } from "../contracts";
import { readableKey } from "../fields/field-formats";
import { useContractsLabels } from "../useContractsLabels";

/**
 * Whether another contract with them has this day, or may have it until that is known: an amendment stands beside the
 * contract that it changes, which stays signed.
 */
function useIsAmended({ id, counterpartyName, talentBookingId }: Contract, day: string | false): boolean {
  const { id: eventId } = useOpenEvent();
  // Without a day there is nothing to look for, so neither the list nor, further down, a single
  // contract is fetched.
  const list = useQuery({ ...contractsQuery(eventId), enabled: !!day });
  // The list narrows the choice before single contracts are fetched. A draft still counts as an
  // amendment; a declined or voided contract doesn't.
  const others = (list.data ?? []).filter(
    (each) => each.id !== id && each.counterpartyName === counterpartyName && !/^(declined|voided)$/.test(each.status),
  );
  // The number of queries changes with the list, which `useQueries` allows and a `useQuery` in a
  // loop would not.
  const found = useQueries({ queries: day ? others.map((each) => contractQuery(eventId, each.id)) : [] });
  // The same counterparty can have several bookings, so the booking must match as well as the day.
  const isIt = (other?: Contract) =>
    other?.talentBookingId === talentBookingId && other.document?.eventDate.slice(0, 10) === day;
  // While the list or a candidate is loading the answer is yes, so the warning doesn't flash up
  // and vanish again. A first request that failed is no longer pending and counts as no amendment.
  return !!day && (list.isPending || found.some(({ isPending, data }) => isPending || isIt(data)));
}

/** Who a contract is with, and how it stands. */
export function ContractOverview({ contract }: { contract: Contract }) {
  const { t, kindLabel, money, when, date } = useContractsLabels();
  const event = usePlannedEvent();
  const { status, counterpartyName: name, counterpartyEmail, signatoryName: signatory, feeCents } = contract;
  const { sentAt, remindedAt } = contract;
  // A fee of 0 still gets its line, since only null leaves it out. The times of sending and
  // reminding show only while the status is `sent`. Each text is also its own React key.
  const lines = [
    [name, counterpartyEmail].filter(Boolean).join(" · "),
    signatory && t("drawer.signsOnBehalf", { signatory, name }),
    feeCents !== null && t("drawer.fee", { amount: money(feeCents, contract.currency) }),
    status === "sent" && sentAt && t("drawer.sentAt", { when: when(sentAt) }),
    status === "sent" && remindedAt && t("drawer.remindedAt", { when: when(remindedAt) }),
    status === "voided" && contract.voidReason && t("drawer.voidedBecause", { reason: contract.voidReason }),
  ];
  // What was sent keeps its day, and the event may have moved since.
  const [day, start] = [contract.document?.eventDate.slice(0, 10), event.startDate?.slice(0, 10)];
  // If either day is unknown, nothing counts as moved. A document for 2025-06-14 and an event that
  // now starts on 2025-06-21 make this true.
  const isOldDay = !!day && !!start && day !== start;
  // The day to find is the event's present one, not the contract's. In other cases a falsy value
  // goes in, as the hook itself must run on every render.
  const isAmended = useIsAmended(contract, isOldDay && status === "fully_signed" && start);
  return (
    <div className="tw:flex tw:flex-col tw:gap-1 tw:wrap-anywhere">
      <div className="tw:mb-1 tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventContracts:status" exceptions={CONTRACT_LOOKS} />
        {kindLabel(contract.kind)}
      </div>
      {lines.map((line) => line && <p key={line}>{line}</p>)}
      {isOldDay && !isAmended && /^(sent|counterparty_signed|fully_signed)$/.test(status) && (
        <Callout iconName="warning" className="tw:mt-2">
          {t(status === "fully_signed" ? "drawer.oldDaySigned" : "drawer.oldDay", {
            day: date(day),
            start: date(start),
            action: t("drawer.amend"),
          })}
        </Callout>
      )}
      {status === "declined" && (
        <Callout iconName="warning" className="tw:mt-2">
          <p>{t("drawer.declined", { name })}</p>
          {contract.voidReason && <p>{t("drawer.declinedBecause", { reason: contract.voidReason })}</p>}
        </Callout>
      )}
    </div>
  );
}

/**
 * Their side is named from the contract itself, the organiser's from its document, which may be
 * absent.
 */
export function ContractSignatureLine({ contract, signature }: { contract: Contract; signature: ContractSignature }) {
  const { t, when } = useContractsLabels();
  const { party, name, at, onBehalfOf, viaOrin } = signature;
  const isTheirs = party === "counterparty";
  const signed = {
    name,
    when: when(at),
    party: isTheirs ? contract.counterpartyName : (contract.document?.organiserName ?? ""),
  };
  const parts = [
    t(isTheirs ? "drawer.signedByThem" : "drawer.signedByYou", signed),
    onBehalfOf && t("drawer.onBehalfOf", { name: onBehalfOf }),
    viaOrin && t("drawer.viaOrin"),
  ];
  return <p className="tw:wrap-anywhere">{sentences(...parts)}</p>;
}

export function ContractHistory({ contract: { history } }: { contract: Contract }) {
  const { t, when } = useContractsLabels();
  // Leaves out the whole section, heading included, when there are no entries.
  if (!history.length) return null;
  return (
    <CollapsibleSection title={t("drawer.history")} defaultOpen={false}>
      <ol className="tw:flex tw:flex-col tw:gap-1">
        {history.map(({ id, createdAt, kind, toStatus, actorKind, actorName }) => {
          // A reminder is told by its kind, other entries by the status they led to. A status
          // without a translation shows a readable form of its key.
          const what =
            kind === "reminder"
              ? t("history.reminder")
              : t(`history.to.${toStatus}`, { defaultValue: readableKey(toStatus) });
          // Only the counterparty is named; for other actors the entry has just its time and what
          // happened.
          const who = actorKind === "counterparty" && actorName;
          return <li key={id}>{[when(createdAt), what, who].filter(Boolean).join(" · ")}</li>;
        })}
      </ol>
    </CollapsibleSection>
  );
}
