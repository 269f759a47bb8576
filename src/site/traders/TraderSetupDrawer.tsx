/*
 * Shows the setup for all traders in a drawer, one part at a time, with a switch between
 * application page, fees, load-in and terms. A single query loads the setup and hands it to the
 * chosen part, which displays it and opens the matching dialog for edits. The parts keep in local
 * state which dialog is open, and since only the chosen part is mounted, switching drops that
 * state. Changes go through useTraderSetupActions, not through the drawer.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Drawer } from "@/kit/dialogs/Drawer";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { mayTakeApplications, traderSetupQuery, useTraderSetupActions } from "../trader-setup";
import type { LoadInSlot, TraderSetup } from "../trader-setup";
import type { TradeFee } from "../traders";
import { useVendorLabels } from "../useTraderLabels";
import { SeriesDates } from "./SeriesDates";
import { ApplicationDialog, FeeDialog, LoadInDialog, TaxDialog, TermsDialog } from "./TraderSetupDialogs";
import { DECISIONS } from "./decisions";

/**
 * The four parts take the same props, which lets the drawer render whichever one is chosen through
 * a single variable.
 */
interface PartProps {
  eventId: string;
  setup: TraderSetup;
}

/**
 * The order of the keys is the order of the switch, and the keys also end the setup.parts labels.
 * The components can be named here ahead of their definitions because function declarations are
 * hoisted.
 */
const PARTS = { page: ApplicationPage, fees: Fees, loadIn: LoadIn, terms: Terms };
/**
 * Derived from the table, so a part added there becomes a valid starting point for the drawer too.
 */
export type SetupPart = keyof typeof PARTS;

interface TraderSetupDrawerProps {
  eventId: string;
  /** Where it opens. */
  part: SetupPart;
  onClose: () => void;
}

/** What is settled once for all traders: how they apply, what they pay, when they arrive, and what they agree to. */
export function TraderSetupDrawer({ eventId, part: first, onClose }: TraderSetupDrawerProps) {
  const { t } = useVendorLabels();
  const setup = useQuery(traderSetupQuery(eventId));
  // The prop sets only the first part. A later change to it does not move a drawer that is already
  // open.
  const [part, setPart] = useState(first);
  // The capital letter matters: JSX would read a lowercase name as an HTML element.
  const Content = PARTS[part];
  return (
    <Drawer
      open
      isBodyTabStop
      title={t("setup.title")}
      closeLabel={t("actions.close")}
      panelClassName="tw:w-[600px]"
      className="tw:flex tw:flex-col tw:gap-5"
      onClose={onClose}
    >
      <SegmentedSwitch
        isFullWidth
        wrap
        ariaLabel={t("setup.title")}
        options={(Object.keys(PARTS) as SetupPart[]).map((value) => ({ value, label: t(`setup.parts.${value}`) }))}
        value={part}
        onChange={setPart}
      />
      <LoadState of={setup}>{(data) => <Content eventId={eventId} setup={data} />}</LoadState>
    </Drawer>
  );
}

/**
 * Its buttons depend on whether applications are open: copy, renew or close the link if they are,
 * open them if not. Editing the page is possible in both cases.
 */
function ApplicationPage({ eventId, setup }: PartProps) {
  const { t } = useVendorLabels();
  const { open, close } = useTraderSetupActions(eventId);
  const { confirm, dialog } = useConfirm();
  const [isEditing, setEditing] = useState(false);
  const { isOpen, url } = setup.application;
  const event = useOpenEvent();
  // Sent along when opening, renewing the link and closing, so these actions name the state of the
  // settings they were started from.
  const { version } = setup.settings;

  async function makeNewLink(): Promise<void> {
    const isWanted = await confirm({
      title: t("applications.newLinkTitle"),
      message: t("applications.newLinkBody"),
      confirmLabel: t("applications.newLink"),
    });
    // Renewing uses the same action as opening and differs only in newLink, so one pending flag
    // serves both buttons. If the question is declined, nothing is sent.
    if (isWanted) open.start({ version, newLink: true });
  }

  // mayTakeApplications is asked only before opening. Once applications are open, the link can be
  // copied, renewed or closed whatever it would answer.
  return (
    <>
      <p>{t(isOpen ? "applications.isOpen" : "applications.isClosed")}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {isOpen ? (
          <>
            <Button onClick={() => void copyAndTell(url, t("applications.linkCopied"))}>
              {t("applications.copyLink")}
            </Button>
            <Button variant="tertiary" isLoading={open.isPending} onClick={() => void makeNewLink()}>
              {t("applications.newLink")}
            </Button>
            <Button variant="tertiary" data-confirms isLoading={close.isPending} onClick={() => close.start(version)}>
              {t("applications.closeAction")}
            </Button>
          </>
        ) : (
          <Button
            data-confirms
            disabled={!mayTakeApplications(event, setup.settings)}
            isLoading={open.isPending}
            onClick={() => open.start({ version, newLink: false })}
          >
            {t("applications.openAction")}
          </Button>
        )}
        <Button variant="tertiary" onClick={() => setEditing(true)}>
          {t("applications.edit")}
        </Button>
      </div>
      {isEditing && <ApplicationDialog eventId={eventId} setup={setup} onClose={() => setEditing(false)} />}
      <SeriesDates eventId={eventId} setup={setup} />
      {dialog}
    </>
  );
}

/**
 * Groups the fees by kind, with the tax setting below them. Both dialogs are mounted only while in
 * use, so their forms start from the setup at hand when they are opened again.
 */
function Fees({ eventId, setup }: PartProps) {
  const { t, money } = useVendorLabels();
  const { removeFee } = useTraderSetupActions(eventId);
  const { confirm, dialog } = useConfirm();
  // Undefined means that no dialog is open, "new" opens an empty form, and a fee opens that fee
  // for editing.
  const [edited, setEdited] = useState<TradeFee | "new">();
  const [isTaxOpen, setTaxOpen] = useState(false);
  const { feeTaxMode, feeTaxClassId } = setup.settings;
  // Undefined when no class is set or the id is not in the list. The tax line then shows the mode
  // alone.
  const taxClass = setup.taxClasses.find(({ id }) => id === feeTaxClassId);

  // Removal waits for the answer to the dialog rendered at the end of this component. Without that
  // element the question would have nowhere to appear.
  async function remove(fee: TradeFee): Promise<void> {
    const isWanted = await confirm({
      title: t("fees.removeTitle", { name: fee.name }),
      message: t("fees.removeBody"),
      confirmLabel: t("fees.remove"),
      tone: "danger",
    });
    if (isWanted) removeFee.start(fee);
  }

  // The edited fee reaches the dialog through currentOf with the present list, not straight from
  // the object stored at the click. That matters after a reload, when the stored object may carry
  // an outdated version.
  return (
    <>
      {setup.fees.length === 0 && <p className="tw:text-ink-soft">{t("fees.none")}</p>}
      {(["pitch", "extra"] as const).map((kind) => {
        const fees = setup.fees.filter((fee) => fee.kind === kind);
        // A kind without fees gets no heading. When there are none at all, the text above stands
        // in for both groups.
        if (!fees.length) return null;
        // A deposit of null or 0 adds no note, since both turn false under the double negation.
        return (
          <Part title={t(kind === "pitch" ? "fees.pitch" : "fees.extras")} key={kind}>
            <RecordList>
              {fees.map((fee) => (
                <RecordRow
                  key={fee.id}
                  title={fee.name}
                  notes={[
                    money(fee.priceCents, fee.currency),
                    !!fee.depositCents && t("fees.depositOf", { amount: money(fee.depositCents, fee.currency) }),
                  ]}
                  rowMenu={[
                    { label: t("fees.edit"), onClick: () => setEdited(fee) },
                    { label: t("fees.remove"), variant: "danger", onClick: () => void remove(fee) },
                  ]}
                />
              ))}
            </RecordList>
          </Part>
        );
      })}
      <Button fitContent onClick={() => setEdited("new")}>
        {t("fees.add")}
      </Button>
      <Part title={t("setup.tax.title")}>
        <p>
          {[t([`setup.tax.modes.${feeTaxMode}`, "setup.tax.modes.event"]), feeTaxMode === "class" && taxClass?.name]
            .filter(Boolean)
            .join(" · ")}
        </p>
        <Button fitContent size="sm" variant="tertiary" onClick={() => setTaxOpen(true)}>
          {t("setup.tax.change")}
        </Button>
      </Part>
      {edited && (
        <FeeDialog eventId={eventId} fee={currentOf(setup.fees, edited)} onClose={() => setEdited(undefined)} />
      )}
      {isTaxOpen && <TaxDialog eventId={eventId} setup={setup} onClose={() => setTaxOpen(false)} />}
      {dialog}
    </>
  );
}

/**
 * Lists the arrival slots with how many of their places are booked. A slot with bookings can still
 * be edited, but its remove button is disabled.
 */
function LoadIn({ eventId, setup }: PartProps) {
  const { t, instant } = useVendorLabels();
  // Passed on to the formatting, so the slots read in the event's local time wherever the user is.
  const { timezone: timeZone } = useOpenEvent();
  const { removeSlot } = useTraderSetupActions(eventId);
  // Works as in Fees: undefined, "new" or the slot being edited.
  const [edited, setEdited] = useState<LoadInSlot | "new">();
  // A title joins both times with a dash and then adds the label, which is dropped with its
  // separator when empty. The pending input of removeSlot is the slot's id, so only the row being
  // removed shows as loading.
  return (
    <>
      <p className="tw:text-ink-soft">{t("setup.loadInHint")}</p>
      {setup.loadInSlots.length === 0 && <p>{t("setup.noSlots")}</p>}
      <RecordList>
        {setup.loadInSlots.map((slot) => (
          <RecordRow
            key={slot.id}
            title={[[slot.startsAt, slot.endsAt].map((at) => instant(at, { timeZone })).join(" – "), slot.label]
              .filter(Boolean)
              .join(" · ")}
            notes={[
              t("setup.booked", { booked: slot.bookedCount, capacity: slot.capacity }),
              slot.bookedCount > 0 && t("setup.slotStays"),
            ]}
            isStacked
          >
            <Button size="sm" variant="tertiary" onClick={() => setEdited(slot)}>
              {t("common:edit")}
            </Button>
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              disabled={slot.bookedCount > 0}
              isLoading={removeSlot.pendingInput === slot.id}
              onClick={() => removeSlot.start(slot.id)}
            >
              {t("actions.remove")}
            </Button>
          </RecordRow>
        ))}
      </RecordList>
      <Button fitContent onClick={() => setEdited("new")}>
        {t("setup.addSlot")}
      </Button>
      {edited && (
        <LoadInDialog
          eventId={eventId}
          slot={currentOf(setup.loadInSlots, edited)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </>
  );
}

/**
 * A plain view of the terms and the email subjects. Both are changed together in a single dialog.
 */
function Terms({ eventId, setup }: PartProps) {
  const { t } = useVendorLabels();
  const [isEditing, setEditing] = useState(false);
  const { contractTerms, emailTemplates } = setup.settings;
  // Line breaks in the terms are kept by whitespace-pre-line, and empty terms give way to a short
  // text. A decision may have no template, hence the optional access; without a subject the row
  // says that the usual email is sent.
  return (
    <>
      <Part title={t("setup.terms")}>
        <p className="tw:wrap-anywhere tw:whitespace-pre-line">{contractTerms || t("setup.noTerms")}</p>
      </Part>
      <Part title={t("setup.emails")}>
        <RecordList>
          {DECISIONS.map((decision) => (
            <RecordRow
              key={decision}
              title={t(`setup.emailFor.${decision}`)}
              notes={emailTemplates[decision]?.subject || t("setup.usualEmail")}
            />
          ))}
        </RecordList>
      </Part>
      <Button fitContent onClick={() => setEditing(true)}>
        {t("setup.editTerms")}
      </Button>
      {isEditing && <TermsDialog eventId={eventId} setup={setup} onClose={() => setEditing(false)} />}
    </>
  );
}
