/*
 * Renders one state of a copy: its title and text, a progress bar while it runs, and a row for
 * each part. It asks the server for nothing, so it is as fresh as the run it is given;
 * stoppedAsking merely changes the text of a run that hasn't ended. Codes come as plain text, so
 * titles and errors fall back to a general wording for one they don't know.
 */
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { isCopying, type SetupCopyRun } from "./setup-copy";

/** How far a copy has come, and what became of each part. */
export function SetupCopyRunResult({ run, stoppedAsking }: { run: SetupCopyRun; stoppedAsking: boolean }) {
  const { t } = useTranslation("eventSetupCopy");
  const { status, errorCode, parts, allowedActions } = run;
  const isRunning = isCopying(run);
  // A run that ended as neither done nor partly_done, such as a cancelled one, bears the title of
  // a failure.
  const title = isRunning ? "copying" : status in BODIES ? status : "failed";
  // Any other status counts as ended, a failed part's too. With 2 of 5 ended the bar stands at 40,
  // with none at 4; an empty list is divided by 1 instead of 0.
  const ended = parts.filter((part) => !["waiting", "copying"].includes(part.status)).length;
  const partName = (key: string, label = "") => t(`parts.${key}.name`, { defaultValue: label });
  // The part that such a code points to is sought in the same run, for its label serves where the
  // name has no translation.
  const needed = (code: string) => parts.find(({ key }) => code === `needs_${key}`);

  // For needs_stages the message names the part with the key stages; a code of another form gets
  // the general text.
  function errorOf(code: string): string {
    const key = /^needs_(.+)/.exec(code)?.[1];
    return key ? t("result.errors.needs_part", { part: partName(key, needed(code)?.label) }) : t("result.errors.other");
  }

  return (
    <div aria-live="polite" className="tw:flex tw:flex-col tw:gap-4">
      <div>
        <h3 className="tw:mb-1 tw:text-base tw:font-medium">{t(`result.title.${title}`)}</h3>
        <p className="tw:text-ink-soft">
          {isRunning
            ? t(stoppedAsking ? "result.stillCopying" : "result.copyingBody")
            : t(BODIES[status] ?? [`result.stopped.${errorCode ?? "general"}`, "result.stopped.general"])}
        </p>
      </div>
      {isRunning && (
        <ProgressBar
          animated
          value={Math.max((ended / Math.max(parts.length, 1)) * 100, 4)}
          ariaLabel={t("result.title.copying")}
        />
      )}
      {!isRunning && allowedActions.copyAgain && <Callout iconName="warning">{t("result.nothingTwice")}</Callout>}
      <ul aria-label={t("result.listLabel")} className="tw:flex tw:flex-col tw:gap-3">
        {parts.map((part) => (
          <li key={part.key} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
            <span className="tw:grow tw:font-medium">{partName(part.key, part.label)}</span>
            <StatusBadge status={part.status} texts="eventSetupCopy:result.status" />
            {(part.status === "done" || part.errorCode) && (
              <span className="tw:w-full tw:text-sm tw:text-ink-soft">
                {part.status === "done"
                  ? t("result.counts", { copied: part.copied, kept: part.kept })
                  : errorOf(part.errorCode ?? "")}
              </span>
            )}
          </li>
        ))}
      </ul>
    </div>
  );
}

/**
 * Read only on rendering, so it may stand below the component. A status without an entry is
 * explained by the run's error code.
 */
const BODIES: Record<string, string> = { done: "result.doneBody", partly_done: "result.partlyDoneBody" };
