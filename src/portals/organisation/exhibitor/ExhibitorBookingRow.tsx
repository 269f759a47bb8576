/*
 * Shows one meeting booking with its time, the other person, their message and the moves that the
 * exhibitor may still make. Offered times that have passed are dropped first, and the heading, the
 * choice and the answer all work from what is left. A press on a button hands the move and the
 * slot to onAnswer; the row itself sends nothing.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Select } from "@/kit/select/Select";
import { MeetingPersonLine } from "@/site/MeetingPersonLine";
import { useNetworkingLabels } from "@/site/useNetworkingLabels";
import { MEETING_MOVES, type MeetingBooking, type MeetingMove } from "./meetings";

/**
 * Keyed by move, so a further move in MEETING_MOVES needs a look here too.
 */
const LOOKS = { accept: "primary", decline: "secondary", cancel: "tertiary" } as const;

interface ExhibitorBookingRowProps {
  booking: MeetingBooking;
  timezone: string;
  closed: boolean;
  /**
   * The button of this move shows that it is loading.
   */
  pendingMove?: MeetingMove;
  onAnswer: (move: MeetingMove, slotId: string | null) => void;
}

/** Somebody who wants to meet the exhibitor, or will. */
export function ExhibitorBookingRow({ booking, timezone, closed, pendingMove, onAnswer }: ExhibitorBookingRowProps) {
  const { t, whenLabel } = useNetworkingLabels(timezone);
  const { status, time, offeredTimes, other, message, allowedMoves } = booking;
  // Holds an id rather than the slot, so that it is looked up anew among the current offers on
  // each draw.
  const [chosen, setChosen] = useState<string>();
  const offered = offeredTimes.filter(({ passed }) => !passed);
  // Falls back to the first offer when nothing was chosen or the chosen one has passed. It is
  // undefined when no offer is left, and the answer then carries null.
  const slot = offered.find(({ slotId }) => slotId === chosen) ?? offered[0];
  // A fixed time wins. Without one, a single offer is as good as fixed, but two or more give no
  // time in the heading. With 10:00 passed and 11:00 and 12:00 open, the heading names no time and
  // 11:00 is preselected.
  const shown = time ?? (offered.length === 1 ? offered[0] : undefined);
  // A choice makes sense just where accepting is allowed and there is more than one time to
  // accept.
  const hasChoice = !closed && allowedMoves.includes("accept") && offered.length > 1;
  const options = offered.map(({ slotId, startsAt, endsAt }) => ({
    value: slotId,
    label: whenLabel(startsAt, endsAt),
  }));
  return (
    <NamedItem as="li" aria-label={other?.name} className="tw:flex tw:flex-col tw:gap-3 tw:py-4">
      <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
        {shown ? whenLabel(shown.startsAt, shown.endsAt) : t("meetings.noTime")}
        {status !== "requested" && status !== "accepted" && (
          <Badge size="small" variant="silver" text={t(`meetings.status.${status}`)} />
        )}
      </p>
      <MeetingPersonLine person={other} />
      {message && (
        <p className="tw:wrap-anywhere tw:whitespace-pre-line">{t("exhibitorPage.theirMessage", { message })}</p>
      )}
      {hasChoice && (
        <Select
          ariaLabel={t("exhibitorPage.chooseTime")}
          isClearable={false}
          value={options.find(({ value }) => value === slot?.slotId)}
          options={options}
          onChange={(option) => setChosen(option?.value)}
        />
      )}
      {!closed && allowedMoves.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {MEETING_MOVES.filter((move) => allowedMoves.includes(move)).map((move) => (
            <Button
              key={move}
              size="sm"
              variant={LOOKS[move]}
              data-confirms={move === "accept" || undefined}
              isLoading={pendingMove === move}
              onClick={() => onAnswer(move, slot?.slotId ?? null)}
            >
              {t(`exhibitorPage.${move}`)}
            </Button>
          ))}
        </div>
      )}
    </NamedItem>
  );
}
