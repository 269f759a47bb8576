import { loadTexts } from "@/i18n/config";
import { whenWanted } from "@/kernel/when-wanted";
import type { EventEmailComposerProps } from "./classic/email/EventEmailComposer";

const Composer = whenWanted(async () => {
  const [code] = await Promise.all([import("./classic/email/EventEmailComposer"), loadTexts(["events", "marketing"])]);
  return code.EventEmailComposer;
});

/** Writes to the people of one event, from any page: it brings its own texts and data. `initialValues` prefill it. */
export const EmailComposerModal = ({ isOpen = true, ...props }: EventEmailComposerProps & { isOpen?: boolean }) =>
  isOpen && <Composer {...props} />;
