/*
 * Gives meals against passes: a lookup selects a card, giving or undoing a meal goes through the
 * offline queue, and one shared function turns either answer into a card update and a banner. An
 * answer without a card means the action was kept on the device, so the card is cleared and the
 * banner carries the request key instead. The outcome also remembers whose meal was just given,
 * which is what makes the undo button appear.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { newRequestKey } from "@/kernel/api/request-key";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { ScanField } from "@/kit/inputs/ScanField";
import { laterDialog } from "@/portals/later-dialog";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { DrinkControls } from "./meals/DrinkControls";
import { DeskLookupList } from "./passes/DeskLookupList";
import { DeskOutcomeBanner, type DeskOutcome } from "./passes/DeskOutcomeBanner";
import { mealVerdict } from "./passes/meal-verdict";
import { PassCard } from "./passes/PassCard";
import { useDeskLookup } from "./passes/useDeskLookup";
import { DeskOfflinePanel } from "./transport/DeskOfflinePanel";
import { passSearches, type DeskPassCard } from "./transport/desk-transport";
import { useDeskOfflineQueue } from "./transport/useDeskOfflineQueue";
import { useDeskTransport } from "./transport/useDeskTransport";
import { useKeepScan } from "./transport/useKeepScan";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);
/**
 * Both dialogs are imported dynamically, so their code is requested apart from this module.
 */
const CollectMealsModal = laterDialog(async () => (await import("./meals/CollectMealsModal")).CollectMealsModal);

/**
 * Adds to the banner's outcome what this desk needs for its next step: the code to recognise a
 * repeated scan, and the card to undo the meal. Both are optional, since messages such as the one
 * for a typed name have neither.
 */
interface Given extends DeskOutcome {
  /** The code that was scanned without a connection. */
  code?: string;
  /** Whose meal it was, which can be taken back. */
  card?: DeskPassCard;
}

/** The desk at which people at work get their meals. Without an event it works through the link around it. */
export function MealPointScreen({ eventId }: { eventId?: string }) {
  const { t } = useTranslation("eventDesk");
  const { t: mealsT } = useTranslation("eventCrewMeals");
  const transport = useDeskTransport(eventId);
  const queue = useDeskOfflineQueue(eventId, "meal_point");
  const [outcome, setOutcome] = useState<Given>();
  // One state serves both dialogs, so they cannot be open together.
  const [dialog, setDialog] = useState<"extra" | "collect">();
  const lookup = useDeskLookup(eventId, "meal_point", () => setOutcome(undefined), {
    offline: !queue.online,
    // Only the outcome on screen is compared, not the whole queue. If it still holds code A and
    // its key, another scan of A reuses that key; after A and then B it holds B, so scanning A
    // again gets a new key and counts as a new request.
    onOffline: (text, isCode) =>
      isCode
        ? // Scanned twice in a row, a pass still gets one meal.
          keepScan.start({ code: text, scan: (outcome?.code === text && outcome.keptKey) || newRequestKey() })
        : setOutcome({ tone: "info", title: t("offline.nameTitle"), message: t("offline.nameBody") }),
  });
  const { selected: card } = lookup;
  const refreshes = { path: passSearches(transport) };
  const failure = (cause: unknown) => describeSectionFailure("eventDesk", cause);

  const keepScan = useKeepScan(queue, "give_meal", setOutcome);

  // Shared ending of giving and undoing. The caller passes the card it acted on and the text for
  // the case that an answer came back; the text for a kept action is built here.
  function show(now: DeskPassCard | undefined, { id, personName: name }: DeskPassCard, told: Given): void {
    // A late answer for a pass that is no longer selected is dropped whole, so it cannot disturb
    // the next person's card.
    if (lookup.selectedId() !== id) return;
    if (now) {
      lookup.updateSelected(now);
      // Both callers hand in their key whatever happened. It is removed here because a returned
      // card means nothing was left waiting under it.
      setOutcome({ ...told, keptKey: undefined });
    } else {
      // The outcome set below takes only the key from what the caller told, so a meal kept offline
      // carries no card and brings up no undo button.
      lookup.clear();
      const saved = { title: t("offline.saved"), message: t("offline.savedBody", { name }) };
      setOutcome({ tone: "info", ...saved, keptKey: told.keptKey });
    }
    lookup.focus();
  }

  const give = useWrite({
    async write({ to: { id, personName }, reason }: { to: DeskPassCard; reason?: string }, { key }) {
      // No reason is given for an ordinary meal, and then override_reason is absent from the
      // action. Only the dialog for an extra meal supplies one.
      const action = { request_key: key, action: "give_meal" as const, pass_id: id, label: personName };
      const request = queue.act({ ...action, ...(reason && { override_reason: reason }) });
      return { now: await lookup.showingRefused(request), key };
    },
    onSuccess({ now, key }, { to }) {
      // Today's meal figures are spread in as values for the text. Without a returned card the
      // spread adds nothing, and show replaces this message anyway.
      const message = t("meals.given.body", { name: to.personName, ...now?.mealsToday });
      show(now, to, { tone: "success", title: t("meals.given.title"), message, card: to, keptKey: key });
    },
    refreshes,
    failure,
  });

  const undo = useWrite({
    async write({ id, personName }: DeskPassCard, { key }) {
      // Undoing is an action of its own with its own request key; it names the pass, not the key
      // of the meal it takes back.
      const request = queue.act({ request_key: key, action: "undo_meal", pass_id: id, label: personName });
      return { now: await lookup.showingRefused(request), key };
    },
    onSuccess({ now, key }, from) {
      const message = t("meals.undone.body", { name: from.personName });
      // No card is passed along here, so the undo button disappears once the meal has been taken
      // back.
      show(now, from, { tone: "info", title: t("meals.undone.title"), message, keptKey: key });
    },
    refreshes,
    failure,
  });

  // Without a card this is false, and TypeScript carries the check over, so card can be read below
  // without another test.
  const isIssued = card?.status === "issued";
  // An issued pass with 1 meal left shows the main button. With 0 left it shows the button for an
  // extra meal instead, and only if the transport may override. A pass that is not issued gets
  // neither.
  const hasMeals = isIssued && card.mealsToday.left > 0;
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <ScanField
        ref={lookup.inputRef}
        label={t("passDesk.field")}
        value={lookup.typed}
        onChange={lookup.setTyped}
        onEnter={(text) => void lookup.onEnter(text)}
      />
      <DeskOfflinePanel queue={queue} />
      <DeskLookupList lookup={lookup} />
      <DeskOutcomeBanner
        outcome={lookup.searching ? undefined : outcome}
        verdict={card && mealVerdict(card, transport)}
        queue={queue}
        onTakenBack={() => setOutcome(undefined)}
      />
      {outcome?.card && !lookup.searching && (
        <Button
          variant="tertiary"
          fitContent
          isLoading={undo.isPending}
          onClick={() => undo.start(outcome.card!)}
          data-confirms
        >
          {t("meals.undo")}
        </Button>
      )}
      {card && (
        <PassCard
          key={card.id}
          kind="meal_point"
          eventId={eventId}
          card={card}
          onChange={lookup.updateSelected}
          onSettled={lookup.focus}
        >
          {hasMeals && (
            <Button
              size="lg"
              fullWidth
              data-main-action
              data-confirms
              isLoading={give.isPending}
              onClick={() => give.start({ to: card })}
            >
              {t("actions.giveMeal")}
            </Button>
          )}
          {isIssued && card.drinksToday && (
            <DrinkControls eventId={eventId} card={card} onChange={lookup.updateSelected} />
          )}
          {isIssued && !hasMeals && transport.canOverride && (
            <Button variant="tertiary" fitContent onClick={() => setDialog("extra")}>
              {t("meals.extra.button")}
            </Button>
          )}
        </PassCard>
      )}
      {queue.online && !card && !lookup.searching && (
        <Button
          variant="tertiary"
          fitContent
          startIcon={<Icon name="people" size={16} />}
          onClick={() => setDialog("collect")}
        >
          {mealsT("collect.title")}
        </Button>
      )}
      <ReasonDialog
        isOpen={dialog === "extra"}
        title={t("meals.extra.title", { name: card?.personName })}
        label={t("meals.extra.reason")}
        required={t("errors.reasonNeeded")}
        maxLength={500}
        confirmLabel={t("actions.giveMeal")}
        onClose={() => setDialog(undefined)}
        onConfirm={async (reason) => card && give({ to: card, reason })}
      />
      <CollectMealsModal isOpen={dialog === "collect"} eventId={eventId} onClose={() => setDialog(undefined)} />
    </div>
  );
}
