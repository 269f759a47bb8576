import { parseSetupPath, readHandoffValue } from "../handoff/setup-handoff";
import { readPostAuthNext } from "../post-auth-next";

/** The set-up page that a person came from, while this tab still holds its link's token. */
export function organiserSetupDestination(search = location.search): string | undefined {
  const next = readPostAuthNext(search, "");
  const setup = parseSetupPath(next);
  return setup?.kind === "handoff" && readHandoffValue(setup.onboardingId, "handoff") ? next : undefined;
}
