/*
 * Draws one performance as a card: its times, who plays, its type and notes, and the sets that it
 * overlaps. Texts such as the range and the names arrive ready for display, so nothing is looked
 * up or formatted here. What the user wants done goes back to the parent through the two optional
 * callbacks, and a missing one takes its button away.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { TimeSlotRecord } from "../programming-items";

interface PerformanceCardProps {
  slot: TimeSlotRecord;
  /** When it is on. */
  range: string;
  /** Who plays. */
  artistName: string;
  /**
   * Colours the left edge. It is set as an inline style, so it also holds when the caution classes
   * recolour the rest of the border.
   */
  borderColor: string;
  /** The sets that it overlaps, with their times. */
  conflictsWith: { artist: string; range: string }[];
  /** Without them the card is only read. */
  onEdit?: (slot: TimeSlotRecord) => void;
  /**
   * Asks for the deletion and doesn't carry it out: PerformanceDrawer opens its confirmation from
   * here.
   */
  onDelete?: (slot: TimeSlotRecord) => void;
}

export function PerformanceCard(props: PerformanceCardProps) {
  const { slot, range, artistName, borderColor, conflictsWith, onEdit, onDelete } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  // One flag drives the caution colours, the badge and the list of overlaps, so with an empty
  // `conflictsWith` the card shows none of the three.
  const isConflicting = conflictsWith.length > 0;
  return (
    <article
      style={{ borderLeftColor: borderColor }}
      className={cn(
        "tw:flex tw:gap-2 tw:rounded-card tw:border tw:border-l-4 tw:border-line tw:p-4",
        isConflicting && "tw:border-caution-line tw:bg-caution-soft",
      )}
    >
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:items-start tw:gap-1.5">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft tw:tabular-nums">
          <Icon name="clock-2" size={14} />
          {range}
          {isConflicting && <Badge size="small" variant="danger" iconName="warning" text={t("conflicts.badge")} />}
        </div>
        <p className="tw:text-lg tw:font-semibold tw:wrap-anywhere">{artistName}</p>
        {slot.setType && <Badge variant="pill" text={slot.setType} />}
        {slot.notes && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{slot.notes}</p>}
        {isConflicting && (
          <div className="tw:mt-1 tw:w-full tw:rounded-control tw:bg-surface tw:p-2.5 tw:text-sm">
            <p className="tw:font-medium">{t("conflicts.overlapsWith")}</p>
            {conflictsWith.map(({ artist, range }) => (
              <p key={artist + range} className="tw:truncate">{`· ${artist} (${range})`}</p>
            ))}
          </div>
        )}
      </div>
      <div className="tw:flex tw:shrink-0 tw:gap-1">
        {onEdit && (
          <Button
            size="icon-compact"
            variant="ghost"
            aria-label={t("actions.editPerformance")}
            onClick={() => onEdit(slot)}
          >
            <Icon name="edit" />
          </Button>
        )}
        {onDelete && (
          <Button
            size="icon-compact"
            variant="ghost"
            aria-label={t("actions.deletePerformance")}
            onClick={() => onDelete(slot)}
          >
            <Icon name="trash" />
          </Button>
        )}
      </div>
    </article>
  );
}
