import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useWorkspace } from "./useWorkspace";

/** Tells a sheet of paper from another event's, and from an older one: "Winter Lights · Printed 6 Jan 2027, 12:00". */
export function PrintedLine() {
  const { t } = useTranslation("eventOps");
  const { eventName } = useWorkspace();
  const { moment } = useFormat();
  const [now] = useState(() => new Date());
  return [eventName, t("common.printedAt", { when: moment(now) })].join(" · ");
}
