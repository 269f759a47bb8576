import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { DeskOfflineQueue } from "./useDeskOfflineQueue";

/** Keeps the code of a pass that was scanned without a connection, and gives what the desk says of it. */
export function useKeepScan(
  queue: DeskOfflineQueue,
  action: "hand_over" | "give_meal",
  onKept: (outcome: { tone: "warning"; title: string; message: string; keptKey: string; code: string }) => void,
) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "offline" });
  const latest = useRef("");
  return useWrite({
    write({ code, scan }: { code: string; scan: string }) {
      latest.current = scan;
      return queue.keep({ request_key: scan, action, code, label: code });
    },
    // Of two quick scans the first may be through last; the desk speaks of the other.
    onSuccess: (_, { code, scan }) =>
      latest.current === scan &&
      onKept({
        tone: "warning",
        title: t("scanned", { code }),
        message: sentences(!/\d/.test(code) && t("maybeName"), t("scannedBody"), t("checkByEye")),
        keptKey: scan,
        code,
      }),
    failure: (cause) => describeSectionFailure("eventDesk", cause),
  });
}
