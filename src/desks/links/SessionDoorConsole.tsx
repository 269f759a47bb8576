import { useEffect, useRef, useState } from "react";
import { number, optional, readAnswer, record, text, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Callout } from "@/kit/status/Callout";
import { deskClient, type DeskDoor } from "../transport/desk-door";
import { ScanField } from "@/kit/inputs/ScanField";
import { useSessionLabels } from "../useSessionLabels";

const DoorScan = record({
  refusal: text,
  personName: text,
  pickedCount: optional(number),
  attendedCount: optional(number),
});
type DoorScan = Infer<typeof DoorScan>;

export interface SessionDoorConsoleProps {
  door: DeskDoor;
  sessionId: string;
  timezone: string | undefined;
}

/** Lets ticket holders in at the door of one session. */
export function SessionDoorConsole({ door, sessionId, timezone }: SessionDoorConsoleProps) {
  const { t, timeLabel, refusalLabel } = useSessionLabels(timezone);
  const [typed, setTyped] = useState("");
  const [scans, setScans] = useState<(DoorScan & { at: string })[]>([]);
  const [failure, setFailure] = useState<string>();
  const field = useRef<HTMLInputElement>(null);
  const scan = useWrite({
    async write(code: string, { key }) {
      const answer = await deskClient(door).post(`sessions/${sessionId}/scan`, { code, request_key: key });
      const result = readAnswer(DoorScan, answer);
      // Nobody is let in on an empty answer.
      if (!result.refusal && !result.personName && !result.attendedCount)
        throw new UnreadableAnswer("The answer says nothing of the person.");
      return result;
    },
    unclear: t("door.noAnswer"),
  });

  const { isPending } = scan;
  // A handheld scanner types into whatever has the focus, which a disabled field has lost.
  useEffect(() => {
    if (!isPending) field.current?.focus();
  }, [isPending]);

  async function admit(entered: string) {
    const code = entered.trim();
    if (!code) return;
    setFailure(undefined);
    try {
      const result = await scan(code);
      setScans((earlier) => [{ ...result, at: new Date().toISOString() }, ...earlier].slice(0, 6));
      setTyped("");
    } catch (problem) {
      setFailure(claimFailure(problem) ?? t("errors.generic"));
    }
  }

  const [last, ...earlier] = scans;
  const wordsOf = ({ refusal, personName }: DoorScan) =>
    refusal ? refusalLabel(refusal) : t("door.letIn", { name: personName });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <ScanField
        ref={field}
        label={t("door.scan")}
        value={typed}
        disabled={isPending}
        onChange={setTyped}
        onEnter={(code) => void admit(code)}
      />
      {failure && (
        <Callout role="alert" iconName="warning">
          {failure}
        </Callout>
      )}
      {last && !failure && (
        <Callout role="alert" iconName={last.refusal ? "error-circle" : "tick-circle"}>
          <p className="tw:text-lg tw:font-semibold">{wordsOf(last)}</p>
          {last.refusal && last.personName && <p>{last.personName}</p>}
          {last.attendedCount !== null && last.pickedCount !== null && (
            <p>{t("door.inside", { count: last.attendedCount, picked: last.pickedCount })}</p>
          )}
        </Callout>
      )}
      {earlier.length > 0 && (
        <ul aria-label={t("door.earlier")} className="tw:text-sm tw:text-ink-soft">
          {earlier.map((each) => (
            <li key={each.at} className="tw:py-1">
              {[timeLabel(each.at), each.refusal && each.personName, wordsOf(each)].filter(Boolean).join(" · ")}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
