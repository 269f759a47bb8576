/*
 * Reads the accounts to which a user may publish for one brand and hands them to components
 * through a cached query. Each account is parsed with defaults first and then reshaped, so the
 * rest of the program sees finished capabilities and supports... flags instead of the server's
 * names.
 */
import { useQuery } from "@tanstack/react-query";
import { anyRecord, idOrNull, onlyTrue, textOr } from "@/kernel/api/fallback-fields";
import { field, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { ACCOUNT_STATUSES, socialAccountCapabilities } from "../accounts/social-accounts";
import { publishingPath } from "./social-post";

const Sent = record({
  id: number,
  platform: textOr("instagram"),
  username: text,
  displayName: optional(text),
  profilePictureUrl: optional(text),
  status: oneOf(...ACCOUNT_STATUSES),
  scopeType: oneOf("brand", "event", "venue", "series"),
  eventId: idOrNull,
  capabilities: anyRecord,
  requiresApproval: field((value) => !!value),
  publishingContextSupported: onlyTrue,
  publishingExactDaySupported: onlyTrue,
  postingScheduleSupported: onlyTrue,
});

/** An account to which the user may publish. */
export const SocialPublishingAccount = field((value) => {
  // The three flags are taken out under new names, so that the spread of account below doesn't
  // carry the old ones along.
  const {
    publishingContextSupported: supportsPublishingContext,
    publishingExactDaySupported: supportsPublishingExactDay,
    postingScheduleSupported: supportsPostingSchedule,
    ...account
  } = parse(Sent, value);
  // Runs after the parsing because it needs the platform, which by then is "instagram" where the
  // server named none.
  const capabilities = socialAccountCapabilities(account.capabilities, account.platform);
  return { ...account, capabilities, supportsPublishingContext, supportsPublishingExactDay, supportsPostingSchedule };
});
export type SocialPublishingAccount = Infer<typeof SocialPublishingAccount>;

export const publishingAccountsQuery = (brandId: string) =>
  listQuery({ path: `${publishingPath(brandId)}/accounts`, of: SocialPublishingAccount });

export const usePublishingAccounts = (brandId: string) => useQuery(publishingAccountsQuery(brandId));
