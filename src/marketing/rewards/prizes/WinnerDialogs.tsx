/*
 * Two dialogs give a prize by hand: one to a customer found by search, the other to customers
 * drawn at random by the server. The first is a single request. The second has stages: asking for
 * a draw returns an id, the draw is polled under that id until it is finished, and a further
 * submit confirms the winners shown. Failed awards and confirmations also refresh the rewards
 * data, since the view may no longer match the server.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage } from "@/kernel/api/failures";
import { readPage } from "@/kernel/api/page";
import { readAnswer } from "@/kernel/api/record";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { PersonCell } from "@/kit/table/PersonCell";
import { rewardsPath, type PrizeScope } from "../prize-scope";
import { drawQuery, PrizeDraw, problemText, refusalText, WinnerCandidate, type Prize } from "../prize-service";

/**
 * The upper bound for one draw. What remains of the prize can lower it: with 3 left the field
 * allows 3, and without a known remainder it allows 50.
 */
const MOST_AT_ONCE = 50;

interface Props {
  scope: PrizeScope;
  prize: Prize;
  onClose: () => void;
}

/**
 * Gives the prize to one customer. The search field stores the customer's id as its value, and the
 * submit sends that id with an optional note.
 */
export function PickWinnerDialog({ scope, prize, onClose }: Props) {
  const { t } = useTranslation("prizes", { keyPrefix: "pickWinner" });
  const path = rewardsPath(scope, "prizes", prize.id);
  const award = useWrite({
    isLetter: true,
    // The field holds the id as text and the body needs a number. A note of nothing but spaces is
    // sent as null.
    write: ({ customerId, note }: { customerId: string; note: string }, attempt) =>
      apiClient
        .post(`${path}/awards`, { customer_id: Number(customerId), note: note.trim() || null }, attempt)
        .catch((failure: unknown) => {
          // A refusal says that the page is out of date.
          void refresh({ path: rewardsPath(scope) });
          // Thrown on after starting the refresh, because a catch that returned would make the
          // refused award look like a success.
          throw failure;
        }),
    refreshes: { path: rewardsPath(scope) },
    success: t("toast.given", { name: prize.name }),
    failure: (failure) => refusalText(failure, t("toast.failed")),
  });

  // Looks up candidates for this very prize, one page at a time. The label joins name and email,
  // so that people of the same name can be told apart.
  async function search(text: string, { page }: { page: number }) {
    const { data } = await apiClient.get<unknown>(`${path}/candidates`, { params: { search: text, page } });
    const { rows, hasMore } = readPage(WinnerCandidate, data);
    return {
      options: rows.map(({ customerId, name, email }) => ({ value: customerId, label: `${name} (${email})` })),
      hasMore: !!hasMore,
    };
  }

  return (
    <FormDialog
      title={t("title", { name: prize.name })}
      submitLabel={t("give")}
      draftName={false}
      initialValues={{ customerId: "", note: "" }}
      onSubmit={award}
      onClose={onClose}
    >
      <SearchField
        name="customerId"
        label={t("winner")}
        placeholder={t("search")}
        required
        source={{ key: keyOfPath(`${path}/candidates`), search }}
      />
      <TextAreaField name="note" label={t("note")} hint={t("noteHint")} />
    </FormDialog>
  );
}

/** Once the dialog has closed, nobody waits for its requests: they end as if cancelled. */
function useWhileOpen() {
  // A ref rather than state: a request that began in an earlier render must still read the present
  // value when it fails.
  const isOpen = useRef(false);
  // Set to true in the effect and not just at the start, because React's strict mode runs the
  // cleanup once and mounts again in development. Without this line the dialog would then count as
  // closed.
  useEffect(() => {
    isOpen.current = true;
    return () => void (isOpen.current = false);
  }, []);
  // Throws in both cases, so a catch that ends with it can't turn a failure into a result.
  return (failure: unknown): never => {
    throw isOpen.current ? failure : new DOMException("The dialog has closed.", "AbortError");
  };
}

/**
 * Moves between three stages that follow from drawId and the polled draw: nothing drawn, drawing,
 * and winners on view. The submit button draws in the first and gives in the last, where a second
 * button draws again.
 */
export function DrawWinnerDialog({ scope, prize, onClose }: Props) {
  const { t } = useTranslation("prizes", { keyPrefix: "drawWinner" });
  const format = useFormat();
  const path = rewardsPath(scope, "prizes", prize.id, "draws");
  const failWhileOpen = useWhileOpen();
  // Empty while there is no draw. Changing the count empties it again, so winners drawn for the
  // old count can't be confirmed under a new one.
  const [drawId, setDrawId] = useState("");
  // Waits for an id, then reads the draw again for as long as its status is "drawing".
  const read = usePolledQuery(
    { ...drawQuery(scope, prize.id, drawId), enabled: !!drawId },
    { isBusy: ({ status }) => status === "drawing", every: 1000 },
  );
  const draw = read.data;
  // Reading failed or took too long, which says nothing about the draw itself. The retry panel
  // therefore goes on waiting for the same draw, and it shows only when there are no winners to
  // display.
  const isStuck = read.isError || read.hasTimedOut;
  // An id without data counts as drawing too. Otherwise the button would be free between the
  // server's answer and the first read.
  const isDrawing = !!drawId && !isStuck && (!draw || draw.status === "drawing");
  // Empty until the draw has ended, so the label and the submit can use its length alone to tell
  // giving from drawing.
  const winners = draw && draw.status !== "drawing" ? draw.winners : [];

  const ask = useWrite({
    write: (count: number, attempt) => apiClient.post(path, { winners: count }, attempt).catch(failWhileOpen),
    // The answer's id enables the polled query, which is what brings the winners.
    onSuccess: (answer) => setDrawId(readAnswer(PrizeDraw, answer).id),
    failure: (failure) => refusalText(failure, t("toast.drawFailed")),
  });
  // Confirms the draw on view. A failed request is followed by a fresh read, because the server
  // may have confirmed before the connection broke.
  const give = useWrite({
    write: (id: string, attempt) =>
      apiClient.post(`${path}/${id}/confirm`, {}, attempt).catch(async (failure: unknown) => {
        // Only the answer may have been lost.
        const fresh = await read.refetch();
        // Returning here ends the write as a success, so winners who already have their prize
        // aren't reported as failed.
        if (fresh.data?.status === "confirmed") return;
        void refresh({ path: rewardsPath(scope) });
        failWhileOpen(failure);
      }),
    refreshes: { path: rewardsPath(scope) },
    success: t("toast.given", { count: winners.length, name: prize.name }),
    failure: (failure) => refusalText(failure, t("toast.giveFailed")),
  });

  return (
    <FormDialog
      title={t("title", { name: prize.name })}
      draftName={false}
      initialValues={{ count: 1 }}
      submitLabel={winners.length ? t("give", { count: winners.length }) : t("draw")}
      isSubmitDisabled={isDrawing}
      actions={(form) =>
        winners.length > 0 && (
          <Button variant="tertiary" data-confirms disabled={form.isSubmitting} onClick={() => form.submit("again")}>
            {t("again")}
          </Button>
        )
      }
      onSubmit={({ count }, { intent, keepEditing }) => {
        // With winners on view a plain submit gives them the prize, and the "again" intent falls
        // through to a new draw with the current count.
        if (winners.length && intent !== "again") return give(drawId);
        // The result of the draw appears in this same dialog, so the form has to stay open, unlike
        // after giving.
        keepEditing();
        return ask(count);
      }}
      onClose={onClose}
    >
      <NumberField
        name="count"
        label={t("count")}
        hint={t("countHint")}
        min={1}
        max={Math.min(MOST_AT_ONCE, prize.status.quantityRemaining ?? Infinity)}
        disabled={isDrawing || ask.isPending}
        onChange={() => setDrawId("")}
        required
        isFirst
      />
      <div aria-live="polite" className="tw:flex tw:flex-col tw:gap-3 tw:empty:hidden">
        {isDrawing && <Callout iconName="info">{t("drawing")}</Callout>}
        {isStuck && !winners.length && (
          <RetryPanel
            title={t("readFailed")}
            message={read.isError && failureMessage(read.error)}
            onRetry={read.keepWaiting}
          />
        )}
        {draw?.failureReason && (
          <Callout iconName="error-circle">{problemText(draw.failureReason) ?? t("toast.drawFailed")}</Callout>
        )}
        {winners.length > 0 && draw?.poolSize != null && (
          <p className="tw:text-sm tw:text-ink-soft">
            {t("pool", { count: draw.poolSize, number: format.number(draw.poolSize) })}
          </p>
        )}
        {winners.map(({ customerId, name, publicName, email }) => (
          <PersonCell key={customerId} variant="condensed" name={name || publicName} email={email} />
        ))}
      </div>
    </FormDialog>
  );
}
