/*
 * Issues guest tickets for one event in one of three ways: to a list of recipients from an
 * imported file, for seats picked on a map, or to the one recipient typed into the form. The outer
 * component gets hold of the inventory and the seating, and the inner one works out its starting
 * values from both, once. After that the way is derived anew from the form values, and validation,
 * stock check and upload go by it, so they agree on what is sent. A finished upload reaches the
 * caller with its items and its way; a failed one shows the refused fields above the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useDeferredValue, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf, ShownFailure } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { isSame } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { RecipientImportDialog } from "@/kernel/imports/RecipientImportDialog";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { guestTicketsModalWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { issuedBefore } from "@/tickets/issued-before";
import { firstDayToCome } from "@/tickets/slot-groups";
import { useGuestSeating } from "@/tickets/useGuestSeating";
import { forgetReservation, runningReservation, runningReservationId, type GuestSeating } from "../guest-seating";
import type { GuestTicketUploadItem, KnownRecipient } from "../guest-upload";
import { AlreadyIssued } from "./AlreadyIssued";
import { StockOverride, useMayOverrideStock } from "./guest-fields";
import { guestFile, timeSlotFile } from "./guest-files";
import { blankGuestForm, refusedLabels, uploadItemsOf, validateGuestTicketForm, withHoldersFor } from "./guest-form";
import type { GuestFormValues, GuestRecipient, GuestWay } from "./guest-form";
import { classifyIssuableInventory, computeStockStatus, type GuestInventory } from "./guest-inventory";
import { allIssuedGuestTicketsQuery, guestOf, uploadGuestTickets, withLastIssuedQuery } from "./guest-ticket-service";
import { GuestList } from "./GuestList";
import { GuestTicketForm } from "./GuestTicketForm";
import { WithInventory } from "./WithInventory";

interface GuestTicketDialogProps {
  event: Event;
  title: string;
  /** Takes nothing but a file of this kind. */
  file?: "guests" | "timeSlots";
  /** Offers a file beside the form; its guests then take the form's place. */
  enableCsvUpload?: boolean;
  recipient?: KnownRecipient;
  /**
   * Goes before the event's own seating, whose loading is then not waited for.
   */
  seating?: GuestSeating;
  /** Holds the same seats once more, for whoever has typed longer than they were held. */
  reserveAgain?: () => Promise<unknown>;
  /**
   * Called after the upload has gone through, with the very items that were sent.
   */
  onIssued: (items: GuestTicketUploadItem[], way: GuestWay) => void;
  onClose: () => void;
}

export function GuestTicketDialog(props: GuestTicketDialogProps) {
  // Hooks can't be called conditionally, so this runs even when the caller brings a seating and
  // the result goes unused.
  const ownSeating = useGuestSeating(props.event);
  return (
    <WithInventory
      eventId={props.event.id}
      title={props.title}
      isWaiting={!props.seating && ownSeating.isLoading}
      onClose={props.onClose}
    >
      {(inventory) => <IssueDialog {...props} seating={props.seating ?? ownSeating.seating} inventory={inventory} />}
    </WithInventory>
  );
}

/**
 * Reads inventory and seating in state initialisers, which run at mount and not again. Whatever
 * changes in either later doesn't reach the starting values.
 */
function IssueDialog(props: GuestTicketDialogProps & { inventory: GuestInventory }) {
  const { event, title, file, enableCsvUpload, recipient, seating, reserveAgain, inventory, onIssued, onClose } = props;
  const { t } = useTranslation("events");
  const format = useFormat();
  const userId = useAppSelector(({ auth }) => auth.user?.id);
  const mayOverride = useMayOverrideStock(event);
  // A list that was kept through a reload is seen before another file joins it.
  const [isImporting, setIsImporting] = useState<boolean>();
  // Whoever mends the last of its rows imports them and closes the upload in one go.
  const hasImported = useRef(false);
  // Of two dialogs that open in one render, the inner one would lie underneath.
  const isShown = useDeferredValue(true, false);
  // Labels, not field names, of what the server refused. They are emptied at the start of each
  // submit, so an old refusal doesn't outlast a new try.
  const [refused, setRefused] = useState<string[]>([]);
  useWalkthrough(guestTicketsModalWalkthrough, { enabled: !!enableCsvUpload && !file });

  const connectedIds = seating?.categories.flatMap((each) => each.ticketTypes.map((type) => type.ticketType));
  // Last week's list mustn't invite anybody to a day that is over.
  const firstDay = firstDayToCome(event.timezone);
  // A ticket without a start date falls back to firstDay itself and so passes the comparison. The
  // shortened list goes into the layout of the import file alone; items and shortages are still
  // worked out from the full inventory.
  const tickets = inventory.tickets.filter(({ slotStartDate }) => (slotStartDate || firstDay) >= firstDay);
  const layoutOf = file === "timeSlots" ? timeSlotFile : guestFile;
  const issuable = classifyIssuableInventory(event, inventory, connectedIds ?? []);
  // What was held when the dialog opened. The write asks for the running reservation again, and a
  // difference between the two is how it notices that the hold ran out while somebody was typing.
  const [reservation] = useState(() => runningReservation(event.id, userId));
  // Opens on the map tab if there is a map and either seats are already held or no regular type is
  // left to issue. The order of the spreads matters: the reservation's tickets replace the blank
  // ones, then the holders and the tab replace both. With a reservation of 3 tickets,
  // withHoldersFor is asked for 3 holders; without one, for 1.
  const [initialValues] = useState((): GuestFormValues => {
    const hasSeats = seating?.seats?.length || reservation;
    const startsOnMap = (seating || event.flagSeatMapAllowed) && (hasSeats || !issuable.regular.length);
    const blank = blankGuestForm(recipient, seating);
    const ticketHolders = withHoldersFor(reservation?.tickets?.quantity ?? 1, blank.ticketHolders);
    return startsOnMap ? { ...blank, ...reservation?.tickets, ticketHolders, selectedTab: "ticketsOnMap" } : blank;
  });

  // A dialog made for a file is on the list way even before anybody is loaded, and imported
  // recipients outrank whatever the form holds. The map tab without a seating counts as "form":
  // there the guest gets a type and a quantity, and perhaps a reservation, but no picked seats.
  function wayOf({ recipients, selectedTab }: GuestFormValues): GuestWay {
    if (file || recipients.length) return "list";
    return seating && selectedTab === "ticketsOnMap" ? "seats" : "form";
  }
  const itemsOf = (values: GuestFormValues) => uploadItemsOf(values, wayOf(values), inventory);
  // Picked seats have no shortages here, so neither the stock refusal nor the override applies to
  // them.
  const shortagesOf = (values: GuestFormValues) =>
    wayOf(values) === "seats" ? [] : computeStockStatus(itemsOf(values), inventory);

  // Field checks are skipped for a list, whose form fields aren't on screen; spreading the
  // resulting false adds nothing. A shortage blocks unless the override is ticked and the user may
  // use it: with one shortage and a tick from somebody without that right, isRefused stays true
  // and the message sends them to an admin.
  function validate(values: GuestFormValues) {
    const isRefused = shortagesOf(values).length > 0 && !(values.flagOverrideStock && mayOverride);
    const refusal = mayOverride
      ? t("guestTickets.validation.insufficientStockSelectedTicket")
      : t("guestTickets.stockLowerAskAdmin");
    return {
      ...(wayOf(values) !== "list" && validateGuestTicketForm(values, t)),
      flagOverrideStock: isRefused && refusal,
    };
  }

  // Empty until the query has answered. This list is the baseline that the write compares with the
  // latest one.
  const { data: issued = [] } = useQuery(allIssuedGuestTicketsQuery(event.id));
  // Key of the attempt whose seats have already been prepared. It is a ref because the write reads
  // it later and nothing on screen depends on it.
  const uploadedAs = useRef("");
  const issue = useWrite({
    // The order counts: first the comparison with what was issued meanwhile, then the seats or the
    // reservation, and the upload last. A failure in an earlier step rejects the write before any
    // ticket is sent.
    async write(values: GuestFormValues, attempt) {
      const [way, items] = [wayOf(values), itemsOf(values)];
      // A colleague may have issued the same list since.
      await checkUnchanged(withLastIssuedQuery(event.id, issued), issued, (now) => [issuedBefore(items, guestOf, now)]);
      // The tick may be left over from a larger quantity. Ticked at 10 and then lowered to 2 that
      // are in stock, the shortages are empty and the flag goes out as false.
      const flagOverrideStock = values.flagOverrideStock && shortagesOf(values).length > 0;
      if (way === "list") await uploadGuestTickets(event.id, { items, flagOverrideStock }, attempt);
      else if (way === "seats") {
        const seats = values.seat_io_tickets.map(({ ticketTypeId, seatsIoLabel: label }) => ({ ticketTypeId, label }));
        // After a lost answer, the seats may be taken by these very tickets.
        if (uploadedAs.current !== attempt.key)
          await seating?.prepareGuestSeats(event.id, seats, values.seatsIoActiveId);
        // Set after the preparation and before the upload. If the preparation fails, the key stays
        // unset and the seats are prepared again; if the upload's answer is lost, the key is there
        // and a repeat with it goes straight to the upload.
        uploadedAs.current = attempt.key;
        await uploadGuestTickets(event.id, { items }, attempt);
      } else {
        // Without its reservation the guest would get any free seats.
        if (reservation && !runningReservationId(event.id, userId) && values.selectedTab === "ticketsOnMap") {
          // Thrown before the upload, so a caller that can't reserve again ends up with a message
          // and no tickets.
          if (!reserveAgain) throw new ShownFailure(t("seatMap.expired"));
          await reserveAgain();
        }
        // Read after reserveAgain, since the id from before the wait would be missing or out of
        // date.
        const reservation_id = runningReservationId(event.id, userId);
        const upload = { isSeatMap: !!event.flagSeatMapAllowed, flagOverrideStock };
        // The form describes one recipient, hence the single item; the assertion relies on
        // uploadItemsOf returning at least one. Without a running reservation, reservation_id is
        // undefined.
        await uploadGuestTickets(event.id, { ...upload, items: [{ ...items[0]!, reservation_id }] }, attempt);
        // Tickets without seats leave the held ones as they are.
        if (reservation_id && (values.selectedTab === "ticketsOnMap" || !upload.isSeatMap)) forgetReservation();
      }
      return items;
    },
    once(values) {
      // Besides the items, the values returned here take in what issued says about these guests,
      // so the same items can give other values once that list has changed.
      const items = itemsOf(values);
      return [event.id, items, issuedBefore(items, guestOf, issued)];
    },
    refreshes: { eventId: event.id },
  });

  // onIssued runs after issue has resolved, and the way is taken from the same values that were
  // sent.
  async function submit(values: GuestFormValues) {
    setRefused([]);
    try {
      onIssued(await issue(values), wayOf(values));
    } catch (failure) {
      // A failure without field errors gives an empty list, and the callout stays away.
      setRefused(refusedLabels(Object.keys(fieldErrorsOf(failure) ?? {}), t));
      // Thrown on so that the promise FormDialog holds rejects too; swallowed here, the submit
      // would look like a success.
      throw failure;
    }
  }

  return (
    <FormDialog
      title={title}
      size="lg"
      submitLabel={t("guestTickets.issueTickets")}
      initialValues={initialValues}
      // The night alone is no input.
      isTrifle={(values) => isSame(values, { ...initialValues, seatsIoActiveId: values.seatsIoActiveId })}
      validate={validate}
      onSubmit={submit}
      onClose={onClose}
      // Until a file has brought somebody, its upload stands alone.
      containerClassName="tw:has-[form:empty]:hidden"
      actions={
        (file || enableCsvUpload) && (
          <Button
            variant="tertiary"
            data-walkthrough="guest-tickets-modal-csv"
            startIcon={<Icon name="upload" />}
            onClick={() => setIsImporting(true)}
          >
            {t("guestTickets.addFromCsv")}
          </Button>
        )
      }
    >
      {({ values, set }) => {
        const { recipients } = values;
        // isImporting has three states: undefined until somebody opens or closes the upload, then
        // true or false. Only undefined lets the upload open by itself, so closing it once doesn't
        // bring it straight back.
        const isFirstUpload = !!file && !recipients.length && isImporting === undefined;
        const stockNotice = <StockOverride event={event} shortages={shortagesOf(values)} />;
        // Guests are found by identity, so before must be an object out of the current recipients.
        // For a copy indexOf gives -1, and with(-1) replaces the last guest.
        const change = (before: GuestRecipient, after: GuestRecipient) =>
          set("recipients", recipients.with(recipients.indexOf(before), after));
        const remove = (guests: GuestRecipient[]) =>
          set(
            "recipients",
            recipients.filter((each) => !guests.includes(each)),
          );
        return (
          <>
            {refused.length > 0 && (
              <Callout iconName="error-circle">
                {t("guestTickets.checkFields", { fields: format.and(refused) })}
              </Callout>
            )}
            {isFirstUpload ? null : wayOf(values) === "list" ? (
              <Field name="recipients" required={t("validation.importAtLeastOneRecipient")}>
                {() =>
                  recipients.length ? (
                    <div className="tw:flex tw:flex-col tw:gap-4">
                      <p>{t("guestTickets.recipientsLoaded", { count: recipients.length })}</p>
                      {stockNotice}
                      <GuestList
                        {...{ event, inventory, recipients }}
                        isLenient={file === "timeSlots"}
                        onChange={change}
                        onRemove={remove}
                      />
                    </div>
                  ) : (
                    <EmptyState iconName="guest-tickets" title={t("guestTickets.noCsvUploaded")} />
                  )
                }
              </Field>
            ) : (
              <GuestTicketForm
                {...{ event, inventory, issuable, seating, stockNotice }}
                holderNotice={<AlreadyIssued eventId={event.id} guests={itemsOf(values).slice(0, 1)} />}
              />
            )}
            {isShown && (isImporting || isFirstUpload) && (
              <RecipientImportDialog
                layout={layoutOf({ ...inventory, tickets }, event.attendeeTags ?? [], t)}
                recipients={recipients}
                onImport={(all) => {
                  // Set at once, because onClose may follow before the next render and would still
                  // see the old isFirstUpload. Without the ref, it would close the whole dialog
                  // over the freshly imported list.
                  hasImported.current = true;
                  // As soon as recipients are set, isFirstUpload turns false; this keeps the
                  // upload open until it is closed.
                  setIsImporting(true);
                  set("recipients", all);
                }}
                onClose={() => {
                  // One after the other, so that the focus finds back to the page.
                  flushSync(() => setIsImporting(false));
                  // isFirstUpload is the value from the render that made this handler, whatever
                  // flushSync has changed since. Leaving the first upload without an import leaves
                  // nothing to show, so the outer dialog closes as well.
                  if (isFirstUpload && !hasImported.current) onClose();
                }}
              />
            )}
          </>
        );
      }}
    </FormDialog>
  );
}
