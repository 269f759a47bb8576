/*
 * Gives the holder of a pass a drink or takes one back, and shows how many are left today. Both
 * writes answer with the new card, which goes to the parent through onChange; the numbers here
 * change when the parent passes that card back in. Somebody with nothing left can still get a
 * drink where the transport allows overriding, but a reason is asked for first.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { laterDialog } from "@/portals/later-dialog";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { passSearches, type DeskPassCard } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);

interface DrinkControlsProps {
  eventId?: string;
  card: DeskPassCard;
  onChange: (card: DeskPassCard) => void;
}

/** The drinks that the holder of a pass has today. They need a connection. */
export function DrinkControls({ eventId, card, onChange }: DrinkControlsProps) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "drinks" });
  const transport = useDeskTransport(eventId);
  const [isAsking, setAsking] = useState(false);
  // Drinks given minus those undone since this was mounted. Without a limit the card can't tell
  // whether there is one to take back, so the undo button goes by this count.
  const [givenHere, setGivenHere] = useState(0);
  const shared = {
    refreshes: { path: passSearches(transport) },
    failure: (failure: unknown) => describeSectionFailure("eventDesk", failure),
  };
  // Takes the step first and the new card later, so that both writes share it: giving adds 1,
  // undoing adds -1.
  const counted = (more: number) => (now: DeskPassCard) => {
    setGivenHere((count) => count + more);
    onChange(now);
  };
  const give = useWrite({
    ...shared,
    // The plain button passes an empty reason, which leaves override_reason out; the dialog passes
    // what was typed.
    write: (reason: string, { key }) =>
      transport.giveDrink(card, { request_key: key, ...(reason && { override_reason: reason }) }),
    onSuccess: counted(1),
  });
  const undo = useWrite({
    ...shared,
    write: (_: void, { key }) => transport.undoDrink(card, { request_key: key }),
    onSuccess: counted(-1),
  });
  // A card without drinksToday counts as 0 of 0: nothing to undo, and giving needs an override.
  const { left, entitled } = card.drinksToday ?? { left: 0, entitled: 0 };
  // Null means no limit, unlike 0, which means no drinks at all. With a limit, undo shows once one
  // is used, as with 2 left of 3.
  const hasNoLimit = entitled === null;
  const isEntitled = hasNoLimit || left > 0;
  // Either write blocks both buttons, so that giving and undoing don't overlap.
  const isBusy = give.isPending || undo.isPending;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-3">
      {!hasNoLimit && <p className="tw:grow">{t("left", { left, entitled })}</p>}
      {(hasNoLimit ? givenHere > 0 : left < entitled) && (
        <Button variant="ghost" size="sm" disabled={isBusy} onClick={() => undo.start()} data-confirms>
          {t("undo")}
        </Button>
      )}
      {(isEntitled || transport.canOverride) && (
        <Button
          variant="tertiary"
          size="sm"
          disabled={isBusy}
          onClick={() => (isEntitled ? give.start("") : setAsking(true))}
          data-confirms
        >
          {t("give")}
        </Button>
      )}
      <ReasonDialog
        isOpen={isAsking}
        title={t("extraTitle", { name: card.personName })}
        label={t("extraReason")}
        maxLength={500}
        confirmLabel={t("give")}
        onConfirm={(reason) => give(reason)}
        onClose={() => setAsking(false)}
      />
    </div>
  );
}
