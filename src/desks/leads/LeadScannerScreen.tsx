/*
 * Lets booth staff scan a badge, note details about the visitor and return to earlier leads, also
 * without a connection. A scan goes straight to the server when online and into the queue when
 * not, or when nobody can tell whether the server got it. Either way the result is opened in the
 * editor, as a lead or as a kept capture, and saving takes the matching path: a request for a
 * lead, the queue for a capture. The queue's online flag is shared by scanning and saving, so one
 * lost request sends the following scans to the queue too.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { isOutcomeUnknown, ShownFailure } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { useOpened } from "@/kernel/lists/useOpened";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { ScanField } from "@/kit/inputs/ScanField";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { mayContact, startingRatings, type Lead } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import {
  detailsOf,
  leadCaptureStore,
  withDetails,
  type KeptCapture,
  type LeadCaptureRecord,
} from "./lead-capture-store";
import { leadScannerApi, type LeadChanges, type ScannerPage } from "./lead-scanner";
import { LeadEditor, type LeadInput } from "./LeadEditor";
import { NotRecordedLeads } from "./NotRecordedLeads";
import { useLeadCaptureQueue, type LeadCaptureQueue } from "./useLeadCaptureQueue";

/** What is open in the editor. A capture stays open when it is sent meanwhile. */
type Opened = { leadId: string } | { capture: KeptCapture };

interface LeadScannerScreenProps {
  token: string;
  page: ScannerPage;
  store?: typeof leadCaptureStore;
}

export function LeadScannerScreen({ token, page, store = leadCaptureStore }: LeadScannerScreenProps) {
  const { t, errorMessage, defaultRatings } = useLeadLabels();
  const { i18n } = useTranslation();
  const queue = useLeadCaptureQueue(token, store);
  const api = leadScannerApi(token);
  const [opened, setOpened] = useOpened<Opened>("lead");
  const [text, setText] = useState("");
  const [isScanning, setScanning] = useState(false);
  const [problem, setProblem] = useState<string>();
  const { exhibitor, questionVersion, leads } = page;

  // Returns what the editor should open. It throws only when the scan is neither recorded nor
  // kept, and leaves telling that to scan.
  async function capture(code: string): Promise<Opened> {
    // A badge scanned again while its capture waits opens that capture, so one visitor isn't
    // queued twice. Refused captures don't count, so such a badge can be tried anew.
    const kept = queue.scans.find((scan) => scan.code === code && scan.state === "waiting");
    if (kept) return { capture: kept };
    const at = new Date().toISOString();
    // Made once, before anything is sent: if the outcome stays unknown, the queue keeps the
    // capture under the same capture_uuid that the server may already have. Time, locale and
    // question version are those of the scan, even if it is sent much later.
    const made = { capture_uuid: newRequestKey(), code, at, locale: i18n.language, question_version: questionVersion };
    if (!queue.online) {
      await queue.keep(made);
      return { capture: made };
    }
    try {
      return { leadId: (await api.capture(made)).id };
    } catch (failure) {
      // A clear refusal is passed on, as keeping the capture would only hide it. Only an unknown
      // outcome leads to the queue.
      if (!isOutcomeUnknown(failure)) throw failure;
      queue.setOnline(false);
      // The server may have it, without any details.
      await queue.keep({ ...made, sent: {} });
      return { capture: made };
    }
  }

  async function scan(entered: string) {
    const code = entered.trim();
    // A second code is dropped while the first is under way, so two answers can't compete for the
    // editor. Blank input is ignored: "  " trims to nothing.
    if (!code || isScanning) return;
    setScanning(true);
    setProblem(undefined);
    try {
      // The field is emptied only after success. After a failure the code stays there to be
      // entered again.
      setOpened(await capture(code));
      setText("");
    } catch (failure) {
      setProblem(errorMessage(failure));
    }
    // Reached after a failure too, since the catch above doesn't throw again; otherwise the field
    // would stay disabled.
    setScanning(false);
  }

  // Empty values are left undefined: no rating, notes "" and not declined give no details at all.
  // Consent is thus noted only when it is refused. If keeping fails, neither the notice nor the
  // closing is reached, and the editor keeps the input.
  async function saveCapture(kept: KeptCapture, { rating, notes, isDeclined }: LeadInput) {
    await queue.keep(
      withDetails(kept, {
        contact: isDeclined ? "declined" : undefined,
        rating: rating ?? undefined,
        notes: notes || undefined,
      }),
    );
    notifySuccess(t("scanner.keptSaved"));
    setOpened(undefined);
  }

  /** The change of a lead waits on the phone, as a capture does. */
  const keepChange = (lead: Lead, input: LeadInput, seen: LeadInput) =>
    saveCapture(
      {
        capture_uuid: newRequestKey(),
        code: lead.name ?? "",
        locale: i18n.language,
        question_version: questionVersion,
        lead_id: lead.id,
        sent: detailsOf({
          contact: seen.isDeclined ? "declined" : undefined,
          rating: seen.rating ?? undefined,
          notes: seen.notes,
        }),
      },
      input,
    );

  // Sends only what differs from `seen`, the state the input was typed over, so that fields the
  // user left alone don't overwrite newer values. If the rating stays "A" and the notes go from
  // "call" to "", the request is { notes: null }.
  async function saveLead(lead: Lead, input: LeadInput, seen: LeadInput) {
    const { rating, notes, isDeclined } = input;
    // A withdrawn consent is never answered here, whatever the input says.
    const isAnswered = isDeclined !== seen.isDeclined && lead.contact !== "withdrawn";
    // Spreading false adds no key, so an unchanged field is absent rather than sent as undefined,
    // and the count of keys below tells whether there is anything to send.
    const changes: LeadChanges = {
      ...(rating !== seen.rating && { rating }),
      ...(notes !== seen.notes && { notes: notes || null }),
      ...(isAnswered && { contact: isDeclined ? "declined" : "allowed", locale: i18n.language }),
    };
    // With no changes there is no request and no notice; the editor just closes.
    if (Object.keys(changes).length)
      try {
        const { name } = await api.qualify(lead.id, changes);
        notifySuccess(t("scanner.saved", { name: name ?? t("list.noName") }));
      } catch (failure) {
        if (!isOutcomeUnknown(failure)) throw failure;
        queue.setOnline(false);
        // Keeps the whole input with `seen` as what was sent, so the difference is still known
        // later. saveCapture gives its own notice and closes the editor, hence the return.
        return keepChange(lead, input, seen);
      }
    setOpened(undefined);
  }

  /** The editor stays open, and says why. */
  const tellFailure = (failure: unknown) => {
    throw new ShownFailure(errorMessage(failure), { cause: failure });
  };
  // Looked up in the page on each render, so the editor's title and hint follow the latest list.
  // While the list lacks the id, no editor opens and the scanner stays usable.
  const lead = opened && "leadId" in opened ? leads.find(({ id }) => id === opened.leadId) : undefined;
  const kept = opened && "capture" in opened ? opened.capture : undefined;
  // It may be noted more about after a reload, when only this page's history still knows what became of the capture.
  useEffect(() => {
    // Runs after each render, as there is no dependency list, and stops by itself: once the opened
    // capture has a lead_id, nothing more is looked up or set. Without that check it would set
    // state again and again.
    const recorded = kept && !kept.lead_id ? queue.recordedAs(kept.capture_uuid) : undefined;
    if (recorded?.lead_id) setOpened({ capture: { ...kept!, ...recorded } });
  });
  // A capture whose lead is in the list is shown by the visitor's name and company; otherwise by
  // the badge's code.
  const known = kept?.lead_id ? leads.find(({ id }) => id === kept.lead_id) : undefined;
  // Makes the scanner inert and disables its field, so focus and scans can't reach it behind the
  // editor.
  const isEditing = !!lead || !!kept;
  const editor = { ratings: startingRatings(exhibitor.ratings, defaultRatings()), onClose: () => setOpened(undefined) };
  return (
    <>
      {lead && (
        <LeadEditor
          {...editor}
          key={lead.id}
          id={`lead ${lead.id}`}
          title={lead.name ?? t("list.noName")}
          hint={[lead.jobTitle, lead.company].filter(Boolean).join(" · ")}
          start={{ rating: lead.rating, notes: lead.notes ?? "", isDeclined: !mayContact(lead) }}
          isWithdrawn={lead.contact === "withdrawn"}
          onSave={(input, seen) => saveLead(lead, input, seen).catch(tellFailure)}
        />
      )}
      {kept && (
        <LeadEditor
          {...editor}
          key={kept.capture_uuid}
          id={kept.capture_uuid}
          title={known?.name ?? t("scanner.badge", { code: kept.code })}
          hint={known ? [known.jobTitle, known.company].filter(Boolean).join(" · ") : t("scanner.keptHint")}
          start={{ rating: kept.rating ?? null, notes: kept.notes ?? "", isDeclined: kept.contact === "declined" }}
          onSave={(input) => saveCapture(kept, input).catch(tellFailure)}
        />
      )}
      {/* The camera goes on behind the editor: it needn't start for each visitor, and takes no badge twice. */}
      <div inert={isEditing} className={isEditing ? "tw:sr-only" : "tw:flex tw:flex-col tw:gap-5"}>
        <p className="tw:wrap-anywhere tw:text-ink-soft">{t("scanner.for", { exhibitor: exhibitor.name })}</p>
        <ScanField
          label={t("scanner.title")}
          value={text}
          disabled={isScanning || isEditing}
          onChange={setText}
          onEnter={(code) => void scan(code)}
        />
        {problem && (
          <Callout iconName="error-circle" role="alert">
            {problem}
          </Callout>
        )}
        <Waiting queue={queue} />
        <ScannedLeads
          leads={leads}
          kept={queue.scans.filter(({ state }) => state === "waiting")}
          onOpen={(next) => {
            // A message about an earlier scan would otherwise still stand there when the editor
            // closes.
            setProblem(undefined);
            setOpened(next);
          }}
        />
      </div>
    </>
  );
}

/** How it stands with the leads that aren't sent; nothing when all are. */
function Waiting({ queue }: { queue: LeadCaptureQueue }) {
  const { t, errorMessage } = useLeadLabels();
  // The failure is shown only while something waits, so it goes away once the queue is empty.
  // Refused captures are listed apart, and stay until they are dismissed.
  const { online, waiting, sending, failure, scans } = queue;
  return (
    <>
      {!online && (
        <Callout iconName="warning" role="status">
          <b className="tw:font-semibold">{t("scanner.offlineTitle")}</b>
          {t("scanner.offlineBody")}
        </Callout>
      )}
      {waiting > 0 && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          <Badge variant="pending" text={t("scanner.waiting", { count: waiting })} />
          <Button variant="tertiary" size="sm" isLoading={sending} onClick={() => void queue.send()} data-confirms>
            {t("scanner.sendNow")}
          </Button>
        </div>
      )}
      {waiting > 0 && !!failure && (
        <Callout iconName="error-circle" role="alert">
          {errorMessage(failure)}
        </Callout>
      )}
      <NotRecordedLeads
        captures={scans.filter(({ state }) => state === "refused")}
        onDismiss={(captureId) => void queue.dismiss(captureId)}
      />
    </>
  );
}

/**
 * `kept` has to hold waiting captures only, since each of its rows is marked as not sent.
 */
interface ScannedLeadsProps {
  leads: Lead[];
  kept: LeadCaptureRecord[];
  onOpen: (opened: Opened) => void;
}

/** Whom this member of the booth staff has met, to look at again or note more about. */
function ScannedLeads({ leads, kept, onOpen }: ScannedLeadsProps) {
  const { t } = useLeadLabels();
  // Captures come first, the last kept on top, then the leads. A lead with a waiting change is
  // left out of the second part, so it appears once and opens with that change: leads a and b with
  // a capture for b give the capture of b, then a.
  const rows = [
    ...kept.toReversed().map((capture) => ({
      id: capture.capture_uuid,
      title: leads.find(({ id }) => id === capture.lead_id)?.name ?? t("scanner.badge", { code: capture.code }),
      facts: [t("scanner.notSent"), capture.rating, capture.contact && t("contact.refused")],
      opens: { capture },
    })),
    ...leads
      .filter(({ id }) => !kept.some(({ lead_id }) => lead_id === id))
      .map((lead) => ({
        id: lead.id,
        title: lead.name ?? t("list.noName"),
        facts: [lead.company, lead.rating, !mayContact(lead) && t("contact.refused")],
        opens: { leadId: lead.id },
      })),
  ];
  return (
    <Card title={t("scanner.mine")}>
      {rows.length ? (
        <ul className="tw:divide-y tw:divide-line">
          {rows.map(({ id, title, facts, opens }) => (
            <li key={id}>
              <button
                type="button"
                className="tw:w-full tw:py-3 tw:text-left tw:wrap-anywhere"
                onClick={() => onOpen(opens)}
              >
                <span className="tw:block tw:font-medium">{title}</span>
                <span className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</span>
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-ink-soft">{t("list.emptyBody")}</p>
      )}
    </Card>
  );
}
