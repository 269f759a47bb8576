/*
 * Looks guests up by what is scanned or typed, checks them in and prints their badges. A search by
 * code that finds exactly one card leads on by itself into the check-in or the print, and a
 * check-in may lead on into the print. The `searches` counter ties these steps together: a step
 * notes it before waiting, and a late answer that no longer matches it doesn't open its badge over
 * the next guest. The card's `allowedActions` decide which buttons appear and which steps follow.
 */
import { Fragment, useEffect, useMemo, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { ScanField } from "@/kit/inputs/ScanField";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { announce } from "@/kit/status/announce";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { StatusBanner, type StatusBannerProps } from "@/kit/status/StatusBanner";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { laterDialog } from "@/portals/later-dialog";
import { KioskBadgePreview } from "./KioskBadgePreview";
import type { DeskDoor } from "../transport/desk-door";
import {
  printsOf,
  registrationTransport,
  type BadgePrintRecord,
  type CheckInResult,
  type RegistrationBadge,
  type RegistrationCard,
  type RegistrationFound,
} from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";

/**
 * The key changes with each print number, so another print of the same code mounts a new dialog
 * instead of carrying over the state of the previous one. Without a badge nothing is drawn.
 */
const BadgePrintModal = laterDialog(async () => {
  const { BadgePrintModal: Modal } = await import("./BadgePrintModal");
  return ({ badge, onClose }: { isOpen?: boolean; badge?: RegistrationBadge; onClose: () => void }) =>
    badge && <Modal key={`${badge.code} ${badge.printNumber}`} badge={badge} onClose={onClose} />;
});
const ReprintModal = laterDialog(async () => (await import("./ReprintModal")).ReprintModal);

const SHORTEST = 2;
/**
 * Used in two places that must agree: `underOneKey` keeps the request key for these codes, and
 * `tell` offers them for another try.
 */
const MAY_YET_WORK = ["busy", "audit_unavailable"];

/**
 * Names a card in the list, in the selection and in the kept request keys. A ticket without a
 * `ref` still gets a stable key, its id followed by a space.
 */
const keyOf = ({ ticketId, ref }: RegistrationCard) => `${ticketId} ${ref ?? ""}`;
const allows = ({ allowedActions }: RegistrationCard, action: string) => allowedActions.includes(action);

interface RegistrationDeskProps {
  door: DeskDoor;
  /** Whoever is checked in gets their badge at once. */
  printsOnCheckIn?: boolean;
  /** Somebody was checked in, or has a badge. */
  onChange?: () => unknown;
}

/** Checks ticket holders in and prints their name badges. A scanned ticket needs no further press. */
export function RegistrationDesk({ door, printsOnCheckIn = true, onChange }: RegistrationDeskProps) {
  const { t, errorText, dateTimeLabel, refusalLabel, nameOf } = useRegistrationLabels();
  const transport = useMemo(() => registrationTransport(door), [door]);
  const field = useRef<HTMLInputElement>(null);
  // The text being looked up, or empty when there is none. As a ref it is seen by a second Enter
  // at once, before the next render.
  const finding = useRef("");
  // Goes up by one with each search that starts, and doesn't go down.
  const searches = useRef(0);
  // Request keys by wish, for requests that are to be repeated under the key they were first sent
  // with.
  const keptKeys = useRef(new Map<string, string>());
  const [typed, setTyped] = useState("");
  const [found, setFound] = useState<RegistrationFound & { isByName: boolean }>();
  const [selected, setSelected] = useState<string>();
  const [result, setResult] = useState<CheckInResult>();
  const [failed, setFailed] = useState<{ words: string; retry?: () => void }>();
  const [badge, setBadge] = useState<RegistrationBadge>();
  const [printing, setPrinting] = useState<RegistrationBadge[]>([]);
  const [reprint, setReprint] = useState<{ card: RegistrationCard; prints: BadgePrintRecord[] }>();

  const shared = { failure: errorText };

  /** What the server was too busy for is tried again as the same request. */
  async function underOneKey<Answer>(wish: string, key: string, send: (key: string) => Promise<Answer>) {
    // A kept key wins over the new one. If "print T1" was sent as A and came back "busy", the next
    // press arrives with key B but is sent as A again.
    const own = keptKeys.current.get(wish) ?? key;
    try {
      const answer = await send(own);
      // The next time it is another wish, though it reads the same.
      keptKeys.current.delete(wish);
      return answer;
    } catch (cause) {
      // Any other failure that has a status ends the wish, so the next try gets a new key. A
      // failure without a status leaves the map as it was.
      if (MAY_YET_WORK.includes(failureCode(cause) ?? "")) keptKeys.current.set(wish, own);
      else if (failureStatus(cause)) keptKeys.current.delete(wish);
      throw cause;
    }
  }
  const search = useWrite({ ...shared, write: (text: string) => transport.find(text) });
  const admit = useWrite({
    ...shared,
    write: (card: RegistrationCard, { key }) =>
      underOneKey(`check in ${keyOf(card)}`, key, (request_key) => transport.checkIn(card, { request_key })),
    onSuccess: () => void onChange?.(),
  });
  const printBadge = useWrite({
    ...shared,
    write: ({ card, reason }: { card: RegistrationCard; reason?: string }, { key }) =>
      underOneKey(`print ${keyOf(card)} ${reason ?? ""}`, key, (request_key) =>
        transport.print(card, { request_key, ...(reason && { reason }) }),
      ),
    onSuccess: () => void onChange?.(),
  });
  const isBusy = search.isPending || admit.isPending || printBadge.isPending;

  // The next guest's code closes the badge of the one before, and goes into the field whole.
  useEffect(() => {
    if (!badge) return undefined;
    function goOn({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): void {
      // Named keys such as Escape, Enter and Tab have more than one character and go on working in
      // the dialog, as do the space bar, which presses buttons, and shortcuts.
      if (key.length > 1 || key === " " || ctrlKey || metaKey || altKey) return;
      // The dialog has to be gone before this handler ends. The browser puts the character into
      // whatever has the focus afterwards, so the first character of the code lands in the field
      // too.
      flushSync(() => setBadge(undefined));
      field.current?.focus();
    }
    // Listening in the capture phase gets the key before handlers inside the dialog can stop it.
    // Removing the listener needs the same `true`.
    addEventListener("keydown", goOn, true);
    return () => removeEventListener("keydown", goOn, true);
  }, [badge]);

  // Waits a frame so that the state just set can be drawn before the field takes the focus.
  const focus = () => void requestAnimationFrame(() => field.current?.focus());
  // Swaps in the newer card by its key and keeps the order. If another search has emptied or
  // changed the list meanwhile, nothing is added to it.
  const replace = (card: RegistrationCard) =>
    setFound(
      (before) =>
        before && { ...before, cards: before.cards.map((each) => (keyOf(each) === keyOf(card) ? card : each)) },
    );

  /** Only what may yet go through is offered again. */
  function tell(cause: unknown, again: () => void): void {
    const words = claimFailure(cause) ?? t("errors.generic");
    // A failure without a code counts as worth another try. One with a code does so only if it is
    // listed in `MAY_YET_WORK`.
    const mayWork = !failureCode(cause) || MAY_YET_WORK.includes(failureCode(cause)!);
    setFailed({ words, retry: mayWork ? again : undefined });
    focus();
  }

  // `checkIn` passes the count it began with instead of taking the current one. If it began at 4
  // and the next scan has made it 5, the badge is still printed, but its dialog stays shut.
  async function print(card: RegistrationCard, reason?: string, ownSearch = searches.current): Promise<void> {
    setFailed(undefined);
    try {
      const { badge: printed, print: made } = await printBadge({ card, reason });
      setReprint(undefined);
      // It would cover what the next guest's code has brought meanwhile.
      if (searches.current === ownSearch) setBadge(printed);
      // Keeps the last four and adds this one, so at most five previews stay mounted however long
      // the desk is open. Each prints itself when its page is drawn.
      setPrinting((before) => [...before.slice(-4), printed]);
      // The card is brought up to date without another search. After a first print, "print" and
      // "reprint" become just "reprint", while a card that allowed only "print" is left with
      // neither. The count of badges can't fall if an older number comes back.
      replace({
        ...card,
        badgesPrinted: Math.max(card.badgesPrinted, made.printNumber),
        allowedActions: [
          ...card.allowedActions.filter((action) => !/^(re)?print$/.test(action)),
          ...(reason || allows(card, "reprint") ? ["reprint"] : []),
        ],
      });
    } catch (cause) {
      // A badge that exists already turns the press into a reprint: the dialog opens with the
      // earlier prints the failure carries, or keeps those it already shows if there are none.
      const isPrinted = failureCode(cause) === "already_printed";
      const prints = printsOf(cause);
      if (isPrinted) setReprint((before) => ({ card, prints: prints.length ? prints : (before?.prints ?? []) }));
      // The open dialog shows it.
      if (reason) throw cause;
      // The words are dropped here, because the reprint dialog opens in place of a message.
      if (isPrinted) claimFailure(cause);
      else tell(cause, () => void print(card));
    }
  }

  async function checkIn(card: RegistrationCard): Promise<void> {
    setFailed(undefined);
    // Taken before the wait. A late "checked_in" is held back once another search has begun, but a
    // refusal is shown even then.
    const ownSearch = searches.current;
    try {
      const now = await admit(card);
      // Else the next guest, who is looked for by now, would be let in on it.
      if (searches.current === ownSearch || now.outcome !== "checked_in") setResult(now);
      replace(now.card);
      focus();
      // Somebody who was already checked in gets a badge here as well if the card allows it.
      // Without a reason `print` deals with its own failures, so a failed print doesn't reach the
      // catch below and clear the check-in result.
      if (printsOnCheckIn && now.outcome !== "refused" && allows(now.card, "print"))
        await print(now.card, undefined, ownSearch);
    } catch (cause) {
      setResult(undefined);
      tell(cause, () => void checkIn(card));
    }
  }

  async function find(entered: string): Promise<void> {
    const text = entered.trim();
    // Some scanners end with two Enters.
    if (text.length < SHORTEST || finding.current === text) return;
    // Held until the check-in and print that follow are done, so scanning the same ticket again
    // during them does nothing.
    finding.current = text;
    searches.current++;
    setBadge(undefined);
    // Else the guest before could be let in, or checked in, for this one.
    setFound(undefined);
    setResult(undefined);
    setFailed(undefined);
    try {
      const answer = await search(text);
      const [card, ...others] = answer.cards;
      // The next code may be on its way in.
      setTyped((now) => (now.trim() === text ? "" : now));
      const isByCode = answer.foundBy === "code";
      // True for "zenobia quill", but not for a ticket code or an email address. Only then are
      // equal names pointed out.
      setFound({ ...answer, isByName: !isByCode && !text.includes("@") });
      setSelected(card && !others.length ? keyOf(card) : undefined);
      focus();
      // Only a code that leads to a single card acts by itself. A name or an email address needs a
      // press, even with one match.
      const scanned = isByCode && !others.length ? card : undefined;
      if (scanned && allows(scanned, "check_in")) await checkIn(scanned);
      else if (scanned && allows(scanned, "print")) await print(scanned);
      else announce(answer.cards.map(nameOf).join(comma()));
    } catch (cause) {
      tell(cause, () => void find(text));
    } finally {
      // If another search has begun meanwhile, its text must stay, or its second Enter would start
      // it twice.
      if (finding.current === text) finding.current = "";
    }
  }

  function outcomeOf({ outcome, card, refusal, checkedInAt, checkedInBy }: CheckInResult): StatusBannerProps {
    const name = nameOf(card);
    if (outcome === "checked_in") return { tone: "success", title: t("desk.result.checkedIn", { name }) };
    if (outcome === "refused")
      return { tone: "error", title: t("desk.result.refused", { name }), message: refusalLabel(refusal) };
    // Any outcome but the two above ends here as a warning. Without a date label there is no
    // message, only the title.
    const when = dateTimeLabel(checkedInAt);
    const message = when && t("desk.result.alreadyWhen", { when, by: checkedInBy ?? t("desk.result.someone") });
    return { tone: "warning", title: t("desk.result.already", { name }), message };
  }

  const names = found?.isByName ? found.cards.map((card) => nameOf(card).toLowerCase()) : [];
  // The position of the first name that occurs again further down: 1 for "ann", "bo", "bo". The
  // hint is drawn above that card, and -1 matches no card.
  const firstNamesake = names.findIndex((name, index) => names.includes(name, index + 1));
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <ScanField
        ref={field}
        label={t("desk.field")}
        value={typed}
        readsUnderDialog={!!badge && !reprint}
        onChange={setTyped}
        onEnter={(text) => void find(text)}
      />
      {failed ? (
        <>
          <StatusBanner tone="error" title={t("desk.failed")} message={failed.words} />
          {failed.retry && (
            <Button variant="tertiary" fitContent onClick={failed.retry} data-confirms>
              {t("actions.retry")}
            </Button>
          )}
        </>
      ) : (
        result && <StatusBanner {...outcomeOf(result)} />
      )}
      {search.isPending && <LoadingBar size="sm" />}
      {found && !found.cards.length && (
        <StatusBanner tone="info" title={t("desk.noMatch")} message={t("desk.noMatchBody")} />
      )}
      {found?.cards.map((card, index) => (
        <Fragment key={keyOf(card)}>
          {index === firstNamesake && <p>{t("desk.sameName")}</p>}
          <SurfaceCard
            as="article"
            aria-label={nameOf(card)}
            className={cn(
              "tw:flex tw:flex-wrap tw:items-center tw:gap-3",
              keyOf(card) === selected && "tw:border-accent-line",
            )}
          >
            <div className="tw:min-w-0 tw:grow">
              <p className="tw:text-lg tw:font-semibold tw:wrap-anywhere">{nameOf(card)}</p>
              <p className="tw:text-ink-soft">{card.ticketTypeName}</p>
            </div>
            <StatusBadge status={card.state} texts="eventRegistration:states" exceptions={{ checked_in: "success" }} />
            <div className="tw:flex tw:gap-3 tw:empty:hidden tw:max-sm:w-full tw:max-sm:*:grow">
              {allows(card, "check_in") && (
                <Button
                  aria-label={labelled(t("actions.checkIn"), nameOf(card))}
                  disabled={isBusy}
                  onClick={() => void checkIn(card)}
                  data-confirms
                >
                  {t("actions.checkIn")}
                </Button>
              )}
              {allows(card, "print") && (
                <Button variant="tertiary" disabled={isBusy} onClick={() => void print(card)} data-confirms>
                  {t("actions.print")}
                </Button>
              )}
              {allows(card, "reprint") && !allows(card, "print") && (
                <Button variant="tertiary" disabled={isBusy} onClick={() => setReprint({ card, prints: [] })}>
                  {t("actions.reprint")}
                </Button>
              )}
            </div>
          </SurfaceCard>
        </Fragment>
      ))}
      {found?.capped && <p className="tw:text-ink-soft">{t("desk.capped")}</p>}
      {/* Apart from the dialog, which the next scan may close before the badge is drawn. */}
      <div className="tw:sr-only" inert>
        {printing.map((each) => (
          <KioskBadgePreview key={`${each.code} ${each.printNumber}`} badge={each} />
        ))}
      </div>
      <BadgePrintModal isOpen={!!badge} badge={badge} onClose={() => setBadge(undefined)} />
      <ReprintModal
        isOpen={!!reprint}
        personName={reprint ? nameOf(reprint.card) : ""}
        prints={reprint?.prints ?? []}
        onReprint={async (reason) => reprint && print(reprint.card, reason)}
        onClose={() => setReprint(undefined)}
      />
    </div>
  );
}
