/*
 * Shows an advance's allowances by kind, with the act's requests for more above them. The figures,
 * requests and offer come from one query for this advance, and changes go out through the shared
 * plan actions. Approving starts at once, while declining first opens a dialog for the reason.
 * Each allowance row keeps its own draft text and hands a number or null back up, where the panel
 * adds the kind and version.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type KeyboardEvent } from "react";
import { FigureInput } from "@/kernel/form/FigureInput";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { isComposingKey } from "@/kit/browser/composing";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { ALLOWANCE_KINDS, allowancesQuery, type AllowanceItem, type AllowanceRequest } from "../advancing";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import type { AdvancePanelProps } from "./AdvanceDrawer";
import { useAdvancePlanActions } from "./useAdvancePlanActions";

/** How much an act gets, and where it asks for more. */
export function AllowancesPanel({ eventId, advance, canEdit }: AdvancePanelProps) {
  const { t, askedLabel } = useAdvancePlanLabels();
  const { and } = useFormat();
  const view = useQuery(allowancesQuery(eventId, advance.id));
  const { setAllowance, applyOffer, decideAsk } = useAdvancePlanActions(eventId, advance.id);
  // The ask being declined doubles as the dialog's open state: setting it opens the dialog and
  // undefined closes it.
  const [declined, setDeclined] = useState<AllowanceRequest>();

  const nameOf = (ask: AllowanceRequest) => ask.requestedByName || t("asks.theAct");
  // Shared by the request rows and the decline dialog, so both word an ask alike. Items are read
  // from the query because this sits outside the loaded callback; without data the label gets an
  // empty list.
  const inWords = (ask: AllowanceRequest) => ({
    name: nameOf(ask),
    count: ask.quantity,
    kind: askedLabel(ask.kind, view.data?.items ?? []),
  });
  return (
    <LoadState of={view} failedTitle={t("allowances.loadFailed")}>
      {({ items, requests, offer }) => (
        <>
          {requests.length > 0 && (
            <Card title={t("asks.title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
              {requests.map((ask) => (
                <AskRow
                  key={ask.id}
                  {...{ ask, canEdit }}
                  line={t("asks.line", inWords(ask))}
                  isBusy={decideAsk.pendingInput?.ask.id === ask.id}
                  onApprove={() => decideAsk.start({ ask })}
                  onDecline={() => setDeclined(ask)}
                />
              ))}
            </Card>
          )}
          <Card
            title={t("allowances.title")}
            subtitle={t("allowances.linkRule")}
            contentClassName="tw:flex tw:flex-col tw:gap-4"
          >
            {!items.length && <p className="tw:text-ink-soft">{t("allowances.noneSet")}</p>}
            {offer.length > 0 && canEdit && (
              <Callout>
                {t("allowances.offerSays", {
                  list: and(offer.map(({ kind, quantity: count }) => t(`kinds.${kind}.count`, { count }))),
                })}
                <Button
                  size="xs"
                  variant="tertiary"
                  isLoading={applyOffer.isPending}
                  onClick={() => applyOffer.start(items)}
                >
                  {t("allowances.useOffer")}
                </Button>
              </Callout>
            )}
            {ALLOWANCE_KINDS.map((kind) => {
              // Rows follow ALLOWANCE_KINDS rather than the items, so their order is fixed and
              // editors also get a field for a kind that has no item yet. Saving such a kind sends
              // version 0. Viewers see only the kinds that have an item.
              const item = items.find((each) => each.kind === kind);
              if (!item && !canEdit) return null;
              return (
                <AllowanceRow
                  key={kind}
                  item={item ?? { ...NOT_SET, kind }}
                  canEdit={canEdit}
                  isSaving={setAllowance.pendingInput?.kind === kind}
                  onSave={(quantity) => setAllowance.start({ kind, quantity, version: item?.version ?? 0 })}
                />
              );
            })}
          </Card>
          {declined && (
            <ReasonDialog
              title={t("asks.declineTitle")}
              body={t("asks.declineBody", inWords(declined))}
              id="advance-ask-decline-reason"
              label={t("asks.declineReason")}
              required={t("asks.reasonRequired")}
              confirmLabel={t("asks.declineConfirm")}
              onConfirm={(reason) => decideAsk({ ask: declined, reason })}
              onClose={() => setDeclined(undefined)}
            />
          )}
        </>
      )}
    </LoadState>
  );
}

/**
 * Fills the row of a kind without an item. The null quantity means no limit, and the empty source
 * leaves out the note on where the figure came from.
 */
const NOT_SET: Omit<AllowanceItem, "kind"> = {
  quantity: null,
  perPersonPerDay: false,
  used: null,
  remaining: 0,
  over: false,
  source: "",
  version: 0,
};

interface AllowanceRowProps {
  item: AllowanceItem;
  canEdit: boolean;
  isSaving: boolean;
  onSave: (quantity: number | null) => void;
}

function AllowanceRow({ item, canEdit, isSaving, onSave }: AllowanceRowProps) {
  const { t, kindLabel, allowanceLine, formatNumber } = useAdvancePlanLabels();
  const { kind, quantity, source, over } = item;
  // No limit is an empty field and a limit of zero is "0", so the two stay apart.
  const stored = quantity === null ? "" : String(quantity);
  const [text, setText] = useState(stored);
  const [followed, setFollowed] = useState(stored);
  // Takes over a new stored value during render, unless the user has typed something else. With
  // "10" stored and untouched, a new 12 turns the field to "12"; a typed "15" stays. After saving
  // 15 the stored value matches the text, so the save button goes away. Updating followed ends the
  // repeat, and the comparison still sees the old value because state changes only with the next
  // render.
  if (followed !== stored) {
    setFollowed(stored);
    if (text === followed) setText(stored);
  }
  // The text "NaN" marks an unusable figure; without this check save would pass on Number("NaN").
  const isValid = text !== "NaN";
  const isChanged = text !== stored;
  // Enter calls this without going through the button, so the checks are needed here as well. An
  // empty text is sent as null and "0" as 0.
  const save = () => isValid && isChanged && !isSaving && onSave(text ? Number(text) : null);
  const id = `allowance-${kind}`;
  // An empty source or "organiser" gets no note; any other value needs a text under
  // allowances.source.
  const from = source && source !== "organiser" && t(`allowances.source.${source}`);
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
      <div className="tw:min-w-40 tw:flex-1">
        <label htmlFor={canEdit ? id : undefined} className="tw:font-medium">
          {kindLabel(kind)}
        </label>
        <div className={cn("tw:text-sm", over ? "tw:text-caution" : "tw:text-ink-soft")}>
          {[allowanceLine(item), from].filter(Boolean).join(" · ")}
        </div>
      </div>
      {canEdit ? (
        <div className="tw:flex tw:items-center tw:gap-2">
          {isChanged && (
            <Button size="sm" disabled={!isValid} isLoading={isSaving} onClick={save}>
              {t("actions.save")}
            </Button>
          )}
          <FigureInput
            id={id}
            className="tw:w-28"
            placeholder={t("allowances.noLimitPlaceholder")}
            error={!isValid}
            value={text}
            onChange={setText}
            onKeyDown={(event: KeyboardEvent) => {
              // An Enter that belongs to composing text with an input method must not save the
              // allowance.
              if (event.key === "Enter" && !isComposingKey(event)) save();
            }}
          />
        </div>
      ) : (
        <span>{quantity === null ? t("allowances.noLimit") : formatNumber(quantity)}</span>
      )}
    </div>
  );
}

/**
 * onApprove sends the decision straight away, while onDecline only opens the dialog. isBusy is
 * true just for the ask whose decision is under way, so other rows stay usable.
 */
interface AskRowProps {
  ask: AllowanceRequest;
  line: string;
  canEdit: boolean;
  isBusy: boolean;
  onApprove: () => void;
  onDecline: () => void;
}

function AskRow({ ask, line, canEdit, isBusy, onApprove, onDecline }: AskRowProps) {
  const { t, formatInstant } = useAdvancePlanLabels();
  const { status, reason, decisionReason, approval, createdAt } = ask;
  const isPending = status === "pending";
  // While approvers still have to answer, their names take the place of the buttons. An ask that
  // is pending with no approval, or with one no longer pending, can be decided here by an editor.
  // The check also tells TypeScript that approval is present where its names are read.
  const waitsForApprovers = isPending && approval?.status === "pending";
  return (
    <NamedItem as="article" aria-label={line} className="tw:flex tw:flex-col tw:items-start tw:gap-1">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <span className="tw:font-medium">{line}</span>
        {!isPending && <StatusBadge size="small" status={status} texts="eventAdvancePlan:asks.status" />}
      </div>
      {reason && <span>{t("asks.because", { reason })}</span>}
      {status === "declined" && decisionReason && <span>{t("asks.declinedBecause", { reason: decisionReason })}</span>}
      <span className="tw:text-sm tw:text-ink-soft">{formatInstant(createdAt)}</span>
      {waitsForApprovers && <span>{t("asks.waitingFor", { names: approval.waitingFor.join(comma()) })}</span>}
      {isPending && !waitsForApprovers && canEdit && (
        <div className="tw:mt-1 tw:flex tw:gap-2">
          <Button size="sm" variant="tertiary" isLoading={isBusy} data-confirms onClick={onApprove}>
            {t("asks.approve", { count: ask.quantity })}
          </Button>
          <Button size="sm" variant="tertiary" disabled={isBusy} onClick={onDecline}>
            {t("asks.decline")}
          </Button>
        </div>
      )}
    </NamedItem>
  );
}
