import { useEffect, useRef, useState } from "react";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { ScanField } from "@/kit/inputs/ScanField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { StatusBanner } from "@/kit/status/StatusBanner";
import { laterDialog } from "@/portals/later-dialog";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { GateScanResult, StaffGateTransport } from "../transport/staff-gate-transport";
import { useDesksLabels } from "../useDesksLabels";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);

interface StaffGateScreenProps {
  transport: StaffGateTransport;
  /** "0" for the site's entrance. */
  zoneId: string;
  zoneName: string;
}

interface Scan {
  code: string;
  direction: "in" | "out";
  reason?: string;
}

/** Lets people at work in and out of the site or a zone. Give it the zone's id as its key: another gate starts anew. */
export function StaffGateScreen({ transport, zoneId, zoneName }: StaffGateScreenProps) {
  const { t, refusalLabel } = useDesksLabels();
  const [direction, setDirection] = useState<Scan["direction"]>("in");
  const [typed, setTyped] = useState("");
  const [last, setLast] = useState<GateScanResult & { of: Scan }>();
  const [failure, setFailure] = useState<string>();
  const [isAsking, setAsking] = useState(false);
  const field = useRef<HTMLInputElement>(null);

  const scan = useWrite({
    write: ({ code, direction: way, reason }: Scan, { key }) =>
      transport.scan({
        request_key: key,
        code,
        zone_id: zoneId,
        direction: way,
        ...(reason && { override_reason: reason }),
      }),
    onSuccess(result, of) {
      setLast({ ...result, of });
      setTyped("");
    },
    failure: (cause) => describeSectionFailure("eventDesk", cause),
  });

  const { isPending } = scan;
  // A handheld scanner types into whatever has the focus, which a disabled field has lost.
  useEffect(() => {
    if (!isPending && !isAsking) field.current?.focus();
  }, [isPending, isAsking]);

  async function pass(entered: string): Promise<void> {
    const code = entered.trim();
    if (!code) return;
    setFailure(undefined);
    setLast(undefined);
    try {
      await scan({ code, direction });
    } catch (cause) {
      setFailure(claimFailure(cause) ?? t("errors.generic"));
    }
  }

  const refusals = last?.refusals.map(refusalLabel).join(" · ");
  const isRefused = last?.result === "refused";
  const outcome = last && (last.result === "allowed" ? (last.scan.direction ?? last.of.direction) : last.result);
  const tone = isRefused ? "error" : last?.result === "overridden" ? "warning" : "success";
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <SegmentedSwitch
        ariaLabel={t("gate.direction")}
        isFullWidth
        value={direction}
        onChange={setDirection}
        options={(["in", "out"] as const).map((value) => ({ value, label: t(`gate.ways.${value}`) }))}
      />
      <ScanField
        ref={field}
        label={t("gate.scan", { zone: zoneName })}
        value={typed}
        disabled={isPending}
        onChange={setTyped}
        onEnter={(code) => void pass(code)}
      />
      {failure && <StatusBanner tone="error" title={t("gate.failed")} message={failure} />}
      {last && !failure && (
        <>
          <StatusBanner tone={tone} title={t(`gate.result.${outcome}`)} message={refusals} />
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-4">
            <InlineAvatar
              name={last.scan.personName}
              imageUrl={last.scan.photoUrl}
              size={88}
              shape="rounded"
              ariaHidden
            />
            <p className="tw:min-w-0 tw:grow tw:text-xl tw:font-semibold tw:wrap-anywhere">{last.scan.personName}</p>
            {isRefused && transport.canOverride && (
              <Button variant="tertiary" onClick={() => setAsking(true)}>
                {t("gate.override")}
              </Button>
            )}
          </div>
        </>
      )}
      <ReasonDialog
        isOpen={isAsking}
        title={t("gate.overrideTitle", { name: last?.scan.personName })}
        body={refusals}
        label={t("gate.overrideReason")}
        maxLength={500}
        confirmLabel={t("gate.override")}
        onConfirm={async (reason) => last && scan({ ...last.of, reason })}
        onClose={() => setAsking(false)}
      />
    </div>
  );
}
