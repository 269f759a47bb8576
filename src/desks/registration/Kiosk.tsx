/*
 * Runs a self-service kiosk where a guest scans a ticket, or has a code sent by email and picks
 * from the tickets found, and then prints a badge. `Kiosk` holds just what outlives a guest: a
 * running number, a code scanned ahead and the camera. Everything else lives in `Guest`, which is
 * mounted anew for each number. All ways to a badge end in `printing`, and a timer ends the visit
 * when nobody touches the screen.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { list, readAnswer, record, text } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { ScanField, type ScanFieldProps } from "@/kit/inputs/ScanField";
import { PressableCard } from "@/kit/layout/RowCard";
import { StatusBanner } from "@/kit/status/StatusBanner";
import { deskClient, type DeskDoor } from "../transport/desk-door";
import { PrintedBadge, RegistrationCard, type RegistrationBadge } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";
import { KioskBadgePreview } from "./KioskBadgePreview";

const Session = record({ session: text, cards: list(RegistrationCard) });

/** A guest who walks away is forgotten. */
const IDLE_MS = 60_000;
const PRINTED_MS = 20_000;
/** The email with their code may take its time. */
const AWAITS_CODE_MS = 5 * 60_000;
/** Codes from emails are six numbers. */
const LOOKS_LIKE_TICKET = /\p{L}|.{9}/u;

const lookupQuery = (door: DeskDoor) =>
  queryOptions({
    queryKey: keyOfPath(`${door.path}/kiosk`),
    queryFn: async () => readAnswer(record({ emailLookup: trueUnlessDenied }), await deskClient(door).get("kiosk")),
    ...holdsSecret,
  });

/** Guests check themselves in and print their badge. Each starts anew, without a trace of the one before. */
export function Kiosk({ door }: { door: DeskDoor }) {
  // The number serves as the key of `Guest`: raising it discards typed text, email, session and
  // badge in one go. Any new state about a person belongs in `Guest`, or it would outlast them.
  const [guest, setGuest] = useState({ number: 0, code: "" });
  // Kept above the key, as the camera would otherwise close with each new guest.
  const [camera, setCamera] = useState({ isOpen: false, lastCode: "" });
  return (
    <Guest
      key={guest.number}
      door={door}
      code={guest.code}
      onDone={(code = "") => setGuest({ number: guest.number + 1, code })}
      camera={{ ...camera, onChange: (change) => setCamera((now) => ({ ...now, ...change })) }}
    />
  );
}

interface GuestProps {
  door: DeskDoor;
  /** Scanned while the guest before was still on the screen. */
  code: string;
  /** Gets the next guest's code, where it was scanned already. */
  onDone: (code?: string) => void;
  /** Stays on from one guest to the next. */
  camera: ScanFieldProps["camera"];
}

function Guest({ door, code: firstCode, onDone, camera }: GuestProps) {
  const { t, errorText, nameOf } = useRegistrationLabels();
  // Until the answer is there `emailLookup` is undefined, so the kiosk starts with the scan field
  // alone.
  const { data: { emailLookup } = {} } = useQuery(lookupQuery(door));
  const [typed, setTyped] = useState(firstCode);
  const [email, setEmail] = useState("");
  const [found, setFound] = useState<{ session: string; cards: RegistrationCard[] }>();
  const [badge, setBadge] = useState<RegistrationBadge>();
  const [isPrinted, setPrinted] = useState(false);
  const [failure, setFailure] = useState<string>();
  const client = deskClient(door);
  const shared = { failure: errorText };

  const scan = useWrite({
    ...shared,
    write: async (code: string, { key }) =>
      readAnswer(PrintedBadge, await client.post("kiosk/scan", { code, request_key: key })),
    // A kiosk prints each badge once, and whoever got no answer may start again.
    once: (code) => [door.path, code],
  });
  const sendCode = useWrite({
    ...shared,
    unclear: t("errors.offline"),
    write: (address: string) => client.post("kiosk/codes", { email: address }),
  });
  // Sends the address from the step before along with the code. The session in the answer is what
  // `print` needs later.
  const enterCode = useWrite({
    ...shared,
    unclear: t("errors.offline"),
    write: async (code: string) => readAnswer(Session, await client.post("kiosk/sessions", { email, code })),
  });
  const print = useWrite({
    ...shared,
    write: async ({ session, ticketId }: { session: string; ticketId: string }, { key }) =>
      readAnswer(PrintedBadge, await client.post("kiosk/print", { session, ticket_id: ticketId, request_key: key })),
    // Takes the printed ticket off the list, so it can't be chosen again; an empty list also
    // shortens the wait after printing.
    onSuccess: (_, { ticketId }) =>
      setFound((before) => before && { ...before, cards: before.cards.filter((card) => card.ticketId !== ticketId) }),
  });

  // Common end of scanning and choosing a ticket. It catches the failure itself, so callers may
  // leave the promise alone, and the message shows in the banner.
  async function printing(request: Promise<{ badge: RegistrationBadge }>): Promise<void> {
    setFailure(undefined);
    try {
      const answer = await request;
      // Resets this for each badge: the buttons and the scan field stay away until the new badge
      // reports its own printing.
      setPrinted(false);
      setBadge(answer.badge);
    } catch (cause) {
      setFailure(claimFailure(cause) ?? t("errors.generic"));
    }
    // Empties the field after success and failure alike, so that the next scan isn't added to the
    // old code.
    setTyped("");
  }

  // Starts with the code carried over from the guest before. The effect below runs it on mount,
  // and a new guest always mounts because of the key.
  const begin = useEffectEvent(() => {
    if (firstCode) void printing(scan(firstCode));
  });
  // oxlint-disable-next-line react/set-state-in-effect -- the code was scanned before this guest had a screen
  useEffect(() => begin(), []);

  const [isHere, setHere] = useState(false);
  // An untouched kiosk runs no timer, so it doesn't keep restarting itself. A badge or failure
  // counts as well, because a guest whose code was carried over may never touch the screen.
  const hasBegun = isHere || !!badge || !!failure;
  // Waiting for the emailed code allows five minutes. With a badge on the screen and no ticket
  // left it is 20 seconds, but with one more ticket to print it stays at 60.
  const patience = email && !found ? AWAITS_CODE_MS : badge && !found?.cards.length ? PRINTED_MS : IDLE_MS;
  // Reads the current `onDone` when the time is up, so a new function from the parent doesn't
  // restart the wait.
  const leave = useEffectEvent(() => onDone());
  // A new badge or another patience starts the wait afresh, and the clean-up drops the old timer.
  // Without that, a timer from an earlier step could end the visit in the middle of the next.
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    function wait() {
      clearTimeout(timer);
      timer = setTimeout(leave, patience);
    }
    // The first touch, key or input starts the visit, and each further one puts off its end.
    function notice() {
      setHere(true);
      wait();
    }
    if (hasBegun) wait();
    const signs = ["pointerdown", "keydown", "input"];
    for (const sign of signs) addEventListener(sign, notice);
    return () => {
      clearTimeout(timer);
      for (const sign of signs) removeEventListener(sign, notice);
    };
  }, [hasBegun, badge, patience]);

  const startAgain = hasBegun && (
    <Button variant="tertiary" size="lg" fullWidth onClick={() => onDone()}>
      {t("kiosk.startAgain")}
    </Button>
  );

  const scanField = (
    <ScanField
      label={t("kiosk.scan")}
      value={typed}
      disabled={scan.isPending}
      camera={camera}
      onChange={setTyped}
      onEnter={(entered) => {
        const code = entered.trim();
        if (!code) return;
        // With a badge shown or an email given, a scan belongs to the next guest. `onDone` passes
        // it on, and the new `Guest` prints it on mounting.
        if (badge || email) onDone(code);
        else void printing(scan(code));
      }}
    />
  );

  // Comes before the list of tickets, so a badge hides the rest until "another" clears it and the
  // remaining cards return.
  if (badge)
    return (
      <div className="tw:flex tw:flex-col tw:gap-6">
        <StatusBanner tone="success" title={t("kiosk.printed")} message={nameOf(badge)} />
        <KioskBadgePreview badge={badge} onPrinted={() => setPrinted(true)} />
        {/* A kiosk prints each badge once: who went on before that would never get theirs. */}
        {isPrinted && !!found?.cards.length && (
          <Button size="lg" fullWidth onClick={() => setBadge(undefined)}>
            {t("kiosk.another")}
          </Button>
        )}
        {isPrinted && scanField}
        {isPrinted && startAgain}
      </div>
    );

  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <h2 className="tw:text-2xl tw:font-semibold">{t("kiosk.welcome")}</h2>
      {failure && !scan.isPending && !print.isPending && (
        <StatusBanner tone="error" title={t("desk.failed")} message={failure} />
      )}
      {found ? (
        found.cards.map((card) => (
          <PressableCard
            key={card.ticketId}
            disabled={print.isPending}
            onClick={() => void printing(print({ session: found.session, ticketId: card.ticketId }))}
          >
            <span className="tw:block tw:text-lg tw:font-semibold tw:wrap-anywhere">{nameOf(card)}</span>
            <span className="tw:text-ink-soft">{`${card.ticketTypeName} · ${t("actions.print")}`}</span>
          </PressableCard>
        ))
      ) : email ? (
        <Form
          key="code"
          draftName={false}
          initialValues={{ code: "" }}
          onSubmit={async ({ code: entered }) => {
            // "123 456" becomes "123456", which has no letter and fewer than nine characters, so
            // it counts as an emailed code. "PASS-101-31" has letters and goes to the next guest
            // as a ticket.
            const code = entered.replaceAll(/\s/g, "");
            // A handheld scanner types the next guest's ticket where the focus is.
            if (LOOKS_LIKE_TICKET.test(code)) return onDone(entered.trim());
            const answer = await enterCode(code);
            const [card, ...others] = answer.cards;
            // Has to be set before printing, because the success of `print` removes the ticket
            // from this very list.
            setFound(answer);
            // A single ticket prints without being chosen; two or more wait on the screen as
            // cards.
            if (card && !others.length) await printing(print({ session: answer.session, ticketId: card.ticketId }));
          }}
        >
          <TextField name="code" label={t("kiosk.enterCode")} inputMode="numeric" autoComplete="off" required isFirst />
          <SubmitButton size="lg">{t("kiosk.findTickets")}</SubmitButton>
        </Form>
      ) : (
        <>
          {scanField}
          {emailLookup && (
            <Form
              key="email"
              draftName={false}
              initialValues={{ address: "" }}
              onSubmit={async ({ address }) => {
                await sendCode(address.trim());
                setFailure(undefined);
                // Set after the sending has succeeded, as the address is what switches to the form
                // for the code. After a failure the guest stays at the email form.
                setEmail(address.trim());
              }}
            >
              <TextField name="address" type="email" label={t("kiosk.email")} autoComplete="off" required />
              <SubmitButton size="lg">{t("kiosk.sendCode")}</SubmitButton>
            </Form>
          )}
        </>
      )}
      {!!email && !found && scanField}
      {startAgain}
    </div>
  );
}
