/*
 * Asks the user to allow or refuse a tool call, and afterwards shows what became of the request.
 * The entry carries everything: its status picks the look, the banner and whether buttons appear,
 * while its input and reason fill the preview. Brand and event are looked up by the ids in the
 * input, so the user sees names and not just numbers. The decision leaves through onApprove; the
 * card changes only when a new entry comes in.
 */
import { Fragment } from "react";
import { useTranslation } from "react-i18next";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { useBrand } from "@/kernel/brands/brand-service";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { useEvent } from "@/kernel/events/event-query";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { EntryOf } from "../../conversation/log-entry";
import { isFilledText } from "../../protocol/outside-value";
import { toolCallLabel } from "../log/log-labels";
import {
  approvalActionTitle,
  approvalInputRows,
  approvalReasonText,
  approvalWarnings,
  IN_PAGE,
} from "./approval-texts";
import { CardActions, WaitingCard } from "./WaitingCard";

type Approval = EntryOf<"approval">;

/**
 * Denied and cancelled look alike; only the banner, which is chosen by the status itself, tells
 * them apart.
 */
const LOOKS = { pending: "pending", approved: "answered", denied: "cancelled", cancelled: "cancelled" } as const;
/**
 * Two calls are the same if tool and input serialise to the same string. The order of keys counts:
 * { a: 1, b: 2 } and { b: 2, a: 1 } are taken as different calls.
 */
const callOf = ({ toolName, input }: Approval) => JSON.stringify([toolName, input]);

interface ApprovalCardProps {
  entry: Approval;
  /**
   * Must not contain the entry itself, which would match and show the warning about a repeated
   * call on every card. Left out, it means that there is nothing to compare with.
   */
  priorWriteCalls?: Approval[];
  /**
   * True approves and false refuses; both can be called only while the entry is pending.
   */
  onApprove: (isApproved: boolean) => void;
}

export function ApprovalCard({ entry, priorWriteCalls = [], onApprove }: ApprovalCardProps) {
  const { t } = useTranslation("agent", { keyPrefix: "log.approval" });
  const { toolName, input, reason, status } = entry;
  // The approve button goes by the click's count: a first click has detail 1 and a key press 0, so
  // both pass, while the second click of a double click has 2 and is ignored. Refusing has no such
  // check. For the title, the selector is handed over only if the tool's name matches IN_PAGE.
  return (
    <WaitingCard
      status={LOOKS[status]}
      banner={t(`banner.${status}`)}
      title={
        // What the rows tell is the model's own, and no title.
        approvalActionTitle(toolName, input) ??
        toolCallLabel(toolName, IN_PAGE.test(toolName) ? { selector: input.selector } : null)
      }
    >
      <ApprovalInputPreview {...{ toolName, input, reason }} />
      {priorWriteCalls.some((prior) => callOf(prior) === callOf(entry)) && (
        <Callout iconName="warning" className="tw:text-sm">
          {t("repeated")}
        </Callout>
      )}
      {status === "pending" && (
        <CardActions>
          {/* The card may appear under the second half of a double click, such as on a quick prompt. */}
          <Button size="sm" onClick={({ detail }) => detail < 2 && onApprove(true)}>
            {t("approve")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={() => onApprove(false)}>
            {t("refuse")}
          </Button>
        </CardActions>
      )}
    </WaitingCard>
  );
}

/**
 * Each part is drawn only if it has something to show, so an empty input with no reason leaves
 * just the frame.
 */
function ApprovalInputPreview({ toolName, input, reason }: Pick<Approval, "toolName" | "input" | "reason">) {
  // The ids are part of the tool's input and may be anything, so they are checked before they are
  // used for a lookup. The hooks run even without a valid id, since React needs them on every
  // render.
  const { data: event } = useEvent(toPositiveSafeInteger(input.event_id));
  // The brand is looked up by a string, hence the conversion; the optional call passes a missing
  // id on as undefined.
  const { data: brand } = useBrand(toPositiveSafeInteger(input.brand_id)?.toString());
  // The reason is read twice, once for its text and once for its warnings, while the rows come
  // from the input alone.
  const [text, warnings, rows] = [
    approvalReasonText(reason),
    approvalWarnings(reason),
    approvalInputRows(toolName, input),
  ];
  return (
    <div className="tw:flex tw:flex-col tw:gap-2 tw:rounded-control tw:border tw:border-line tw:bg-canvas tw:p-2.5 tw:text-sm">
      {brand && <p className="tw:font-medium">{brand.displayName}</p>}
      {event && <DatedEventName event={event} />}
      {isFilledText(input._about) && <p className="tw:font-medium">{input._about}</p>}
      {text && <p>{text}</p>}
      {warnings.length > 0 && (
        <ul className="tw:space-y-1 tw:rounded-control tw:bg-caution-soft tw:p-2 tw:text-caution">
          {warnings.map(({ code, message }, index) => (
            <li key={index}>
              <code className="tw:font-mono tw:text-2xs">{code}</code> {message}
            </li>
          ))}
        </ul>
      )}
      {rows.length > 0 && (
        // Accents in a heap neither cover another row nor push it aside.
        <dl className="tw:grid tw:grid-cols-[fit-content(45%)_1fr] tw:gap-x-3 tw:gap-y-1 tw:*:min-w-0 tw:*:overflow-clip">
          {rows.map(({ key, display }) => (
            <Fragment key={key}>
              <dt className="tw:text-ink-soft">{key}</dt>
              <dd className="tw:whitespace-pre-wrap">{display}</dd>
            </Fragment>
          ))}
        </dl>
      )}
    </div>
  );
}
