/*
 * Fits the dialog for adding times to the exhibitor's own page: the zone, the minutes and the day
 * come from the meetings data, and the counts that were saved go back to the caller as a sentence.
 */
import { AddTimesDialog } from "@/site/AddTimesDialog";
import { useNetworkingLabels } from "@/site/useNetworkingLabels";
import type { MeetingsData } from "./meetings";
import type { useExhibitorMeetingActions } from "./useExhibitorMeetingActions";

interface AddOwnTimesDialogProps {
  isOpen: boolean;
  data: MeetingsData;
  /**
   * May answer with nothing, which is then passed on as 0 added and 0 kept, so that the outcome
   * can still be put into words.
   */
  addTimes: ReturnType<typeof useExhibitorMeetingActions>["addTimes"];
  /** Says what came of it. */
  onAdded: (outcome: string) => void;
  onClose: () => void;
}

export function AddOwnTimesDialog({ data, addTimes, onAdded, onClose }: AddOwnTimesDialogProps) {
  const { timezone, minutes, eventDay } = data;
  const { timesAddedText } = useNetworkingLabels(timezone);
  return (
    <AddTimesDialog
      timezone={timezone}
      minutes={minutes}
      day={eventDay}
      addTimes={async (block) => (await addTimes(block)) ?? { added: 0, kept: 0 }}
      onSaved={(outcome) => onAdded(timesAddedText(outcome))}
      onClose={onClose}
    />
  );
}
