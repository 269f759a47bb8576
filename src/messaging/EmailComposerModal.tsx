import { whenWanted } from "@/kernel/when-wanted";
import type { EventEmailComposerProps } from "./classic/email/EventEmailComposer";

const Composer = whenWanted(
  async () => (await import("./classic/email/EventEmailComposer")).EventEmailComposer,
  ["events", "marketing"],
);

/** Writes to the people of one event, from any page: it brings its own texts and data. `initialValues` prefill it. */
export const EmailComposerModal = ({ isOpen = true, ...props }: EventEmailComposerProps & { isOpen?: boolean }) =>
  isOpen && <Composer {...props} />;
