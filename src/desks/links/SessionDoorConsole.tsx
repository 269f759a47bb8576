/*
 * Takes codes at the door of a session, asks the server about each and shows whether that person
 * may come in. A code goes from the scan field through enter in useScans to the write, and its
 * checked answer comes back as last. The banner and the list of earlier scans get their words from
 * the same function, so both tell an outcome alike.
 */
import { useEffect, useRef } from "react";
import { number, optional, readAnswer, record, text, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { StatusBanner } from "@/kit/status/StatusBanner";
import { deskClient, type DeskDoor } from "../transport/desk-door";
import { ScanField } from "@/kit/inputs/ScanField";
import { useSessionLabels } from "../useSessionLabels";
import { EarlierScans } from "./EarlierScans";
import { useScans } from "./useScans";

/**
 * An empty refusal means that the person is let in. The two counts are null where the answer has
 * none, and the line about how many are inside needs both.
 */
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
  const field = useRef<HTMLInputElement>(null);
  const send = useWrite({
    async write({ code }: { code: string }, { key }) {
      const answer = await deskClient(door).post(`sessions/${sessionId}/scan`, { code, request_key: key });
      // One of the three is enough: a name alone passes, as does a count of 12 without a name.
      // With no refusal, no name and a count of 0 or null it throws, so useScans settles the scan
      // with a failure and no green banner appears.
      const result = readAnswer(DoorScan, answer);
      // Nobody is let in on an empty answer.
      if (!result.refusal && !result.personName && !result.attendedCount)
        throw new UnreadableAnswer("The answer says nothing of the person.");
      return result;
    },
    // Scanned again, whose answer was lost would else be refused as already in, once others have come in.
    once: ({ code }) => [sessionId, code],
    unclear: t("door.noAnswer"),
  });

  const { typed, setTyped, enter, last, earlier } = useScans(send, t("errors.generic"));
  // Both are undefined while the last code is underway, which is when the loading bar shows.
  // Before the first scan last itself is undefined, so neither bar nor banner is there.
  const { answer, failure } = last ?? {};
  // A handheld scanner types into whatever has the focus.
  useEffect(() => field.current?.focus(), []);

  // The refusal is asked first, since a refused answer can carry a name as well; the banner then
  // puts that name below its title.
  const wordsOf = ({ refusal, personName }: DoorScan) =>
    refusal ? refusalLabel(refusal) : t("door.letIn", { name: personName });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <ScanField
        ref={field}
        label={t("door.scan")}
        value={typed}
        onChange={setTyped}
        onEnter={(code) => void enter({ code: code.trim() })}
      />
      {last && !answer && !failure && <LoadingBar size="sm" />}
      {failure && (
        <Callout role="alert" iconName="warning">
          {failure}
        </Callout>
      )}
      {answer && (
        <StatusBanner
          tone={answer.refusal ? "error" : "success"}
          title={wordsOf(answer)}
          message={
            <>
              {answer.refusal && answer.personName && <p>{answer.personName}</p>}
              {answer.attendedCount !== null && answer.pickedCount !== null && (
                <p>{t("door.inside", { count: answer.attendedCount, picked: answer.pickedCount })}</p>
              )}
            </>
          }
        />
      )}
      <EarlierScans
        label={t("door.earlier")}
        scans={earlier}
        timeOf={timeLabel}
        wordsOf={(each) => [each.refusal && each.personName, wordsOf(each)]}
      />
    </div>
  );
}
