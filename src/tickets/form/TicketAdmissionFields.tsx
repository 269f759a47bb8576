/*
 * Collects the terms of entry for a ticket or table type: door times, order approval and, for
 * tickets only, venue, deposit, required NFTs, outside sale and resale. Most settings are a flag
 * with the fields that belong to it nested inside. The values live in the ticket form, while the
 * context supplies the event's dates and settings as defaults and conditions.
 */
import { daysMoved } from "@/kernel/format/wall-clock";
import { useSalesEndHint } from "@/events/useSalesEndHint";
import { cn } from "@/kit/cn";
import { isSolanaAddress } from "@/kit/values/solana-address";
import { TextField } from "@/kit/form/TextField";
import { TagsField } from "@/kit/form/fields";
import { FieldRow } from "@/kit/form/Field";
import { DepositFields } from "./DepositFields";
import { DateField, FieldGroup, FlagField } from "./fields";
import type { SectionProps } from "./TicketMainFields";
import { useTicketFields } from "./useTicketFields";

/** When and where holders come in, and on what terms. */
export function TicketAdmissionFields({ kind, context }: SectionProps) {
  const { t, values, change, typeLabel } = useTicketFields(kind);
  // Each door time makes the other one required. With only checkInStart filled in, the last entry
  // must be given too, and its label no longer says that it is optional.
  const { checkInStart, checkInEnd } = values;
  // One day's ticket to a festival lets in all that day, at whatever hour the festival began.
  const isForDays = daysMoved(context.eventStartDate, context.eventEndDate) > 0;
  // The type's own end of sales takes precedence, and the context's is used where that is empty.
  const salesEndHint = useSalesEndHint(values.salesEnd || context.salesEndDate, { checkInEnd });
  // Types with time slots get no door times here. For an event over several days, the end's usual
  // day comes from checkInStart: a value at 00:00 is cut down to its day, while one at 18:30 is
  // passed on whole. Any change of order approval also clears payment approval, which is nested in
  // it and would otherwise stay set out of sight. The deposit fields are left out where the
  // context has fundlarkEnabled, since the main fields then treat the price as a deposit already.
  return (
    <FieldGroup title={t("tickets.groups.admission")}>
      {!values.flagTicketHasTimeSlots && (
        <FlagField name="flagDifferentTime" label={t("tickets.differentDoorTimes", { typeLabel })}>
          <FieldRow>
            <DateField
              usualDay={context.eventStartDate}
              usualTime={isForDays ? undefined : context.eventStartDate}
              name="checkInStart"
              label={t(checkInEnd ? "ticket.rows.doorsOpenTime" : "ticket.rows.doorsOpenTimeOptional")}
              required={!!checkInEnd}
            />
            <DateField
              isEnd
              // Doors without an hour are for the whole day, and its night.
              usualDay={isForDays ? checkInStart.replace(/ 00:00.*/, "") : undefined}
              wholeEnd={context.eventEndDate}
              name="checkInEnd"
              label={t(checkInStart ? "ticket.rows.lastEntryTime" : "ticket.rows.lastEntryTimeOptional")}
              required={!!checkInStart}
              hint={salesEndHint}
            />
          </FieldRow>
        </FlagField>
      )}
      <FlagField
        name="flagRequireOrderApproval"
        label={t("tickets.requireOrderApproval", { typeLabel })}
        description={t(
          context.requiresOrderApproval && !values.flagRequireOrderApproval
            ? "tickets.eventOrderApproval"
            : "tickets.requireOrderApprovalHint",
        )}
        onChange={(isOn) => change({ flagRequireOrderApproval: isOn, flagRequirePaymentApproval: false })}
      >
        <FlagField
          name="flagRequirePaymentApproval"
          label={t("eventSettings.paymentApproval")}
          description={t("eventSettings.paymentApprovalHint")}
        />
      </FlagField>
      {kind === "ticket" && (
        <>
          <FlagField name="flagDifferentVenue" label={t("tickets.ticketTypeHasDifferentVenue")}>
            <FieldRow>
              <TextField name="venueName" label={t("tickets.venueName")} required />
              <TextField name="city" label={t("tickets.city")} required />
            </FieldRow>
          </FlagField>
          {!context.fundlarkEnabled && <DepositFields context={context} />}
          <FlagField name="flagNftOwnershipRequired" label={t("tickets.requireNftOwnership")}>
            <AddressesField name="nftContracts.ethereum" label={t("tickets.ethereumContracts")} />
            <AddressesField name="nftContracts.polygon" label={t("tickets.polygonContracts")} />
            <AddressesField
              name="nftLists.solana-mainnet"
              label={t("tickets.solanaMainnetLists")}
              isValid={isSolanaAddress}
            />
          </FlagField>
          <FlagField name="flagDifferentTicketingPlatform" label={t("tickets.soldOnDifferentPlatform", { typeLabel })}>
            <TextField
              name="externalRedirect"
              label={t("ticket.rows.externalPlatformLink")}
              placeholder="https://example.com/tickets"
              inputMode="url"
              required
            />
          </FlagField>
          <FlagField
            name="disableResale"
            label={t("tickets.withholdFromResale")}
            description={t("tickets.withholdFromResaleSubText")}
          />
        </>
      )}
    </FieldGroup>
  );
}

/**
 * Checks the form only: 0x and exactly 40 hexadecimal digits in either case, with no checksum.
 */
const isContractAddress = (text: string) => /^0x[\da-f]{40}$/i.test(text);

/**
 * Edits a list of addresses as tags. The default check suits the Ethereum and Polygon lists; the
 * Solana list passes its own.
 */
function AddressesField({
  isValid = isContractAddress,
  ...field
}: {
  name: string;
  label: string;
  /**
   * Affects only how a tag looks. A failing address stays in the list, in the danger colour and
   * with a message, so that the user can see which one to correct.
   */
  isValid?: (address: string) => boolean;
}) {
  const { t } = useTicketFields();
  // Pasted text is split at commas, spaces and line breaks, and a run of them counts as one: "a,
  // b" gives "a" and "b".
  return (
    <TagsField
      {...field}
      placeholder={t("nftLists.addAddressPlaceholder")}
      addKeys={["Enter", " ", ","]}
      split={(text) => text.split(/[\s,]+/)}
      renderTag={(address) => (
        <span className={cn("tw:block tw:truncate", !isValid(address) && "tw:text-danger")}>
          {isValid(address) ? address : t("tickets.invalidAddress", { address })}
        </span>
      )}
    />
  );
}
