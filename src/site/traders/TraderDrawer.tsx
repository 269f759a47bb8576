/*
 * Shows one trader in a side drawer, from the application and contact details through pitch, fees
 * and paperwork to the company and the people involved. The trader comes in as a prop and isn't
 * copied into state; the drawer itself remembers just which decision is being made. Whether the
 * trader counts as trading settles much of the layout: pitch, payment badge and paperwork appear
 * for those who are, and the decision steps for those who aren't. Buttons in the footer only
 * choose a decision, and the dialog opened by that choice takes it from there. The fees section
 * sends invoices directly through the trader actions.
 */
import { useState } from "react";
import { fileAddress } from "@/kernel/api/file-address";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Callout } from "@/kit/status/Callout";
import { mailTo } from "@/kit/values/email-address";
import { readWebAddress } from "@/kit/values/web-address";
import { RecordPeople } from "@/workspace/RecordPeople";
import { StepButtons } from "@/workspace/StepButtons";
import { useWorkspace } from "@/workspace/useWorkspace";
import { isTrading, paidBeyondFees, traderPaymentDue, type Trader } from "../traders";
import { TraderInvoiceLines } from "../TraderInvoiceLines";
import { useTraderActions, type Decision } from "./useTraderActions";
import { useTraderLabels } from "../useTraderLabels";
import { CertificateRow } from "./CertificateRow";
import { DECISIONS, OUTCOMES } from "./decisions";
import { DecisionDialog } from "./DecisionDialog";
import { PaymentBadge } from "./PaymentBadge";
import { TraderCompany } from "./TraderCompany";
import { TraderOwnPage } from "./TraderOwnPage";
import { TraderPitchCard } from "./TraderPitchCard";
import { TraderSeries } from "./TraderSeries";
import { TraderTakingsCard } from "./TraderTakingsCard";

interface TraderDrawerProps {
  /**
   * The drawer and its sections render from this object, so a change shows up here once the parent
   * passes a newer trader.
   */
  trader: Trader;
  canManage: boolean;
  onEdit: () => void;
  onClose: () => void;
}

export function TraderDrawer({ trader, canManage, onEdit, onClose }: TraderDrawerProps) {
  const { t, vendorsT, kindLabel } = useTraderLabels();
  // Undefined means that no dialog is open. Setting a decision mounts DecisionDialog, and its
  // onClose sets this back to undefined.
  const [decision, setDecision] = useState<Decision["decision"]>();
  const { status, orin, website, email, powerAmps, staffAllowance } = trader;
  // This gates both the sections for accepted traders and the footer's steps, so a trader sees one
  // set or the other and never both.
  const isAccepted = isTrading(trader);
  // The link is used only when the text can be read as a web address. Otherwise the website is
  // shown as the plain text that was entered, so nothing typed is lost from view.
  const page = website && readWebAddress(website);
  // Leaves out a decision that would lead to the status the trader already has. A withdrawn trader
  // is narrowed further, to approve at most, so someone who pulled out can be taken back but not,
  // for instance, declined. The order of DECISIONS carries over to the buttons.
  const decisions = DECISIONS.filter(
    (each) => OUTCOMES[each] !== status && (status !== "withdrawn" || each === "approve"),
  );

  return (
    <Drawer
      open
      isBodyTabStop
      title={trader.businessName}
      panelClassName="tw:w-[640px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        canManage && (
          <>
            {/^(approved|confirmed)$/.test(status) && (
              <RowMenu
                name={trader.businessName}
                actions={[
                  {
                    label: vendorsT("decision.decline"),
                    variant: "danger",
                    // Declining an approved or confirmed trader sits in the row menu, since the
                    // steps below may no longer be shown by then. It opens the same dialog as
                    // those steps.
                    onClick: () => setDecision("decline"),
                  },
                ]}
              />
            )}
            <Button variant="tertiary" onClick={onEdit}>
              {vendorsT("drawer.edit")}
            </Button>
            {!isAccepted && (
              <StepButtons
                isWaiting={!/^(declined|withdrawn)$/.test(status)}
                steps={decisions.map((each) => ({
                  label: vendorsT(`decision.${each}`),
                  // Nothing is saved on this click; it only picks the decision that the dialog is
                  // opened with.
                  onClick: () => setDecision(each),
                }))}
              />
            )}
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventVendors:status" />
        {isAccepted && <PaymentBadge payment={trader.payment} />}
      </div>
      {orin && (
        <ul className="tw:list-disc tw:pl-5 tw:text-ink-soft">
          {orin.reasons.map((reason) => (
            <li key={reason}>{reason}</li>
          ))}
        </ul>
      )}
      <DefinitionList>
        <DefinitionItem label={vendorsT("fields.kind")}>{kindLabel(trader.kind)}</DefinitionItem>
        <DefinitionItem label={vendorsT("fields.offering")}>{trader.offering || undefined}</DefinitionItem>
        <DefinitionItem label={vendorsT("fields.contactName")}>{trader.contactName ?? undefined}</DefinitionItem>
        <DefinitionItem label={vendorsT("fields.email")}>
          {email ? <a href={mailTo(email)}>{email}</a> : undefined}
        </DefinitionItem>
        <DefinitionItem label={vendorsT("fields.phone")}>
          {trader.phone ? <PhoneLink phone={trader.phone} /> : undefined}
        </DefinitionItem>
        <DefinitionItem label={vendorsT("fields.website")}>
          {page ? (
            <a href={page} target="_blank" rel="noopener noreferrer">
              {website}
            </a>
          ) : (
            (website ?? undefined)
          )}
        </DefinitionItem>
        <DefinitionItem label={vendorsT("columns.power")}>
          {powerAmps === null ? vendorsT("pitches.noPower") : vendorsT("pitches.amps", { count: powerAmps })}
        </DefinitionItem>
        <DefinitionItem label={vendorsT("columns.water")}>
          {vendorsT(trader.needsWater ? "answers.yes" : "answers.no")}
        </DefinitionItem>
        {staffAllowance !== null && (
          <DefinitionItem label={vendorsT("drawer.staff")}>
            {t("staff.allowance", { named: trader.staff.length, count: staffAllowance })}
          </DefinitionItem>
        )}
      </DefinitionList>
      {(trader.answers.length > 0 || trader.pitchNeeds || trader.photos.length > 0) && (
        <Part title={vendorsT("drawer.application")}>
          <TraderPhotos photos={trader.photos} />
          <DefinitionList layout="rows">
            {trader.pitchNeeds && (
              <DefinitionItem label={vendorsT("drawer.pitchNeeds")}>{trader.pitchNeeds}</DefinitionItem>
            )}
            {trader.answers.map(({ question, answer }) => (
              <DefinitionItem key={question} label={question}>
                {answer === "yes" || answer === "no" ? vendorsT(`answers.${answer}`) : answer}
              </DefinitionItem>
            ))}
          </DefinitionList>
        </Part>
      )}
      {isAccepted && <TraderPitchCard trader={trader} canManage={canManage} />}
      <TraderFees trader={trader} canManage={canManage} />
      {isAccepted && (
        <>
          {canManage && <TraderTakingsCard trader={trader} />}
          <TraderPaperwork trader={trader} canManage={canManage} />
        </>
      )}
      <TraderOwnPage trader={trader} canManage={canManage} />
      <TraderCompany trader={trader} canManage={canManage} />
      <TraderSeries trader={trader} canManage={canManage} />
      <RecordPeople kind="sales_vendor" id={trader.id} label={trader.businessName} version={trader.version} />
      {decision && <DecisionDialog trader={trader} decision={decision} onClose={() => setDecision(undefined)} />}
    </Drawer>
  );
}

/**
 * Shows the photos as thumbnails that each open the full file in a new tab.
 */
function TraderPhotos({ photos }: Pick<Trader, "photos">) {
  // A photo whose url gives no file address is dropped, since flatMap removes the empty array
  // returned for it. With three photos of which one has no address, two are shown.
  const shown = photos.flatMap(({ url, ...photo }) => {
    const address = fileAddress(url);
    return address ? { ...photo, address } : [];
  });
  // The list is rendered even with no photos to show, and the empty:hidden class then keeps it
  // from taking up a gap. That matters when the section is there only for the answers or the pitch
  // needs.
  return (
    <ul className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
      {shown.map(({ id, filename, address }) => (
        <li key={id}>
          <a href={address} target="_blank" rel="noopener noreferrer">
            <img
              src={address}
              alt={filename}
              className="tw:size-20 tw:rounded-control tw:border tw:border-line tw:object-cover"
            />
          </a>
        </li>
      ))}
    </ul>
  );
}

/**
 * Lists the pitch fee and the extras, what is still to be invoiced, the invoices so far and any
 * payment beyond the fees. Prices are in cents and are multiplied by the quantity before
 * formatting: an extra at 1500 with a quantity of 3 is labelled with × 3 and shown as 4500 cents.
 * A quantity of 1 leaves the label as the bare name.
 */
function TraderFees({ trader, canManage }: { trader: Trader; canManage: boolean }) {
  const { invoice } = useTraderActions(useWorkspace().eventId);
  const { t, vendorsT, money, format } = useTraderLabels();
  const { pitchFee, extras, invoices } = trader;
  // The hook call has to stay on the left of &&. Placed after isTrading, it would be skipped for
  // some traders, and React needs the same hooks to run on every render.
  const isBilled = !isEventCancelled(useOpenEvent()) && isTrading(trader);
  // Null here hides both the line with the amount to invoice and the button that sends it, so a
  // cancelled event or a trader who isn't trading offers neither.
  const due = isBilled ? traderPaymentDue(trader) : null;
  // The due object is itself the first amount, and its others hold further ones, so both must go
  // into the list or the line would understate what is to be invoiced.
  const amounts = due && format.moneyList([due, ...due.others]);
  // Unlike the amount due, this doesn't depend on the event, so the warning about overpayment
  // still appears after a cancellation.
  const paidMore = isTrading(trader) ? paidBeyondFees(trader) : [];
  return (
    <Part title={t("fees.title")}>
      <DefinitionList layout="rows">
        <DefinitionItem label={pitchFee?.name ?? vendorsT("fees.pitch")}>
          {pitchFee && money(pitchFee.priceCents, pitchFee.currency)}
        </DefinitionItem>
        {extras.map(({ name, quantity, priceCents, currency }) => (
          <DefinitionItem key={name} label={quantity > 1 ? `${name} × ${quantity}` : name}>
            {money(priceCents * quantity, currency)}
          </DefinitionItem>
        ))}
        {due && (
          <DefinitionItem label={vendorsT("drawer.toInvoice")}>
            {vendorsT("drawer.toInvoiceValue", { purpose: t(`invoices.purpose.${due.purpose}`), amount: amounts })}
          </DefinitionItem>
        )}
      </DefinitionList>
      <TraderInvoiceLines invoices={invoices} />
      {paidMore.length > 0 && (
        <Callout iconName="warning">{t("fees.paidMore", { amount: format.moneyList(paidMore) })}</Callout>
      )}
      {due && canManage && (
        <Button
          size="sm"
          variant="tertiary"
          fitContent
          data-confirms
          isLoading={invoice.isPending}
          onClick={() => invoice.start(trader)}
        >
          {vendorsT("drawer.sendInvoice")}
        </Button>
      )}
    </Part>
  );
}

/**
 * The translation function here is vendorsT under the name t, so its keys belong to the vendor
 * texts and not to those that t reads elsewhere in the drawer.
 */
function TraderPaperwork({ trader, canManage }: { trader: Trader; canManage: boolean }) {
  const { vendorsT: t } = useTraderLabels();
  const { eventId } = useWorkspace();
  // This return must stay below the hooks, which have to run on every render. It leaves out the
  // whole section, title included, when there is no paperwork. Certificates without an id are
  // keyed by their place in the list.
  if (!trader.paperwork.length) return null;
  return (
    <Part title={t("paperwork.title")}>
      <RecordList>
        {trader.paperwork.map((certificate, place) => (
          <CertificateRow key={certificate.id ?? place} {...{ eventId, certificate, canManage }} traderId={trader.id} />
        ))}
      </RecordList>
    </Part>
  );
}
