/*
 * Scans people in or out at a gate and shows the answer with their name and photo. Each code is
 * sent with the direction that is chosen at that moment, and useScans keeps its place among the
 * others until the answer comes. A refused scan can be sent once more with a reason where the
 * transport allows it; the new answer then replaces the refusal in the same list. The chosen
 * direction is kept in the tab's storage for each gate.
 */
import { useEffect, useRef, useState } from "react";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { tabStorage } from "@/kit/browser/stored";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { ScanField } from "@/kit/inputs/ScanField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { StatusBanner } from "@/kit/status/StatusBanner";
import { laterDialog } from "@/portals/later-dialog";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { GateScanResult, StaffGateTransport } from "../transport/staff-gate-transport";
import { useDesksLabels } from "../useDesksLabels";
import { EarlierScans } from "./EarlierScans";
import { useScans } from "./useScans";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);

interface StaffGateScreenProps {
  transport: StaffGateTransport;
  /** "0" for the site's entrance. */
  zoneId: string;
  zoneName: string;
}

/**
 * What was sent, kept beside its answer. An override spreads it and adds the reason, so the code
 * and direction are those of the refused scan, even if the switch has been moved since.
 */
interface Scan {
  code: string;
  direction: "in" | "out";
  reason?: string;
}

/** Lets people at work in and out of the site or a zone. Give it the zone's id as its key: another gate starts anew. */
export function StaffGateScreen({ transport, zoneId, zoneName }: StaffGateScreenProps) {
  const { t, refusalLabel, timeLabel } = useDesksLabels();
  // Joins the transport's place and the zone, so that two gates worked in one tab each remember
  // their own direction.
  const place = `${transport.place}:${zoneId}`;
  // Read once, on mounting: that is why another zone needs another key. Anything stored but "out",
  // or nothing at all, counts as "in".
  const [direction, setDirection] = useState<Scan["direction"]>(() =>
    tabStorage.read(place) === "out" ? "out" : "in",
  );
  const field = useRef<HTMLInputElement>(null);

  const send = useWrite({
    // The reason is left out of the request unless there is one, so a plain scan carries no
    // override_reason.
    write: ({ code, direction: way, reason }: Scan, { key }) =>
      transport.scan({
        request_key: key,
        code,
        zone_id: zoneId,
        direction: way,
        ...(reason && { override_reason: reason }),
      }),
    failure: (cause) => describeSectionFailure("eventDesk", cause),
    unclear: t("common:linkPages.unclear"),
  });
  // The override calls send and settle itself instead of enter. If that send rejects, settle isn't
  // reached and the scan keeps its refusal. If it succeeds, settle finds the scan by identity: it
  // stays first if it is still the last code, else it goes to the top of the earlier ones.
  const { typed, setTyped, enter, settle, last, earlier } = useScans(send, t("errors.generic"));
  /** Stays the one that it is asked about, whatever answer comes meanwhile. */
  const [asked, setAsked] = useState<typeof last>();

  const isAsking = !!asked;
  // A handheld scanner types into whatever has the focus.
  useEffect(() => {
    // The reason is typed in a dialog, so the field must not take the focus while that is open.
    // When it closes, this runs again and the scanner can go on without a tap.
    if (!isAsking) field.current?.focus();
  }, [isAsking]);

  const refusalsOf = (answer?: GateScanResult) => answer?.refusals.map(refusalLabel).join(" · ");
  // "allowed" is told as a direction, the answer's own before the one asked for: allowed, with no
  // direction in the answer and "out" in the scan, gives gate.result.out. Any other result is its
  // own key, such as gate.result.refused.
  const outcomeOf = ({ result, scan }: GateScanResult, of: Scan) =>
    t(`gate.result.${result === "allowed" ? (scan.direction ?? of.direction) : result}`);
  const { answer, failure } = last ?? {};
  const isRefused = answer?.result === "refused";
  // Everything but "refused" and "overridden" gets the success tone, also when there is no answer
  // yet; the banner isn't rendered then.
  const tone = isRefused ? "error" : answer?.result === "overridden" ? "warning" : "success";
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <SegmentedSwitch
        ariaLabel={t("gate.direction")}
        isFullWidth
        value={direction}
        onChange={(way) => {
          // Stored as well as set, so that the screen comes back with this direction when it is
          // mounted again in the same tab.
          tabStorage.write(place, way);
          setDirection(way);
        }}
        options={(["in", "out"] as const).map((value) => ({ value, label: t(`gate.ways.${value}`) }))}
      />
      <ScanField
        ref={field}
        label={t("gate.scan", { zone: zoneName })}
        value={typed}
        onChange={setTyped}
        onEnter={(code) => void enter({ code: code.trim(), direction })}
      />
      {direction === "out" && <Callout iconName="warning">{t("gate.checksOut")}</Callout>}
      {last && !answer && !failure && <LoadingBar size="sm" />}
      {failure && <StatusBanner tone="error" title={t("gate.failed")} message={failure} />}
      {last && answer && (
        <>
          <StatusBanner tone={tone} title={outcomeOf(answer, last.of)} message={refusalsOf(answer)} />
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-4">
            <InlineAvatar
              name={answer.scan.personName}
              imageUrl={answer.scan.photoUrl}
              size={88}
              shape="rounded"
              ariaHidden
            />
            <p className="tw:min-w-0 tw:grow tw:text-xl tw:font-semibold tw:wrap-anywhere">{answer.scan.personName}</p>
            {isRefused &&
              (transport.canOverride ? (
                <Button variant="tertiary" onClick={() => setAsked(last)}>
                  {t("gate.override")}
                </Button>
              ) : (
                <p className="tw:font-medium">{t("eventDesk:errors.codes.override_not_allowed")}</p>
              ))}
          </div>
        </>
      )}
      <EarlierScans
        label={t("gate.earlier")}
        scans={earlier}
        timeOf={timeLabel}
        wordsOf={(each, of) => [each.scan.personName, outcomeOf(each, of), refusalsOf(each)]}
      />
      <ReasonDialog
        isOpen={isAsking}
        title={t("gate.overrideTitle", { name: asked?.answer?.scan.personName })}
        body={refusalsOf(asked?.answer)}
        label={t("gate.overrideReason")}
        maxLength={500}
        confirmLabel={t("gate.override")}
        onConfirm={async (reason) => asked && settle(asked, { answer: await send({ ...asked.of, reason }) })}
        onClose={() => setAsked(undefined)}
      />
    </div>
  );
}
