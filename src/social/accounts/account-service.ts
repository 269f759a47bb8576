/*
 * Sends the requests that connect, refresh, change and disconnect a brand's social accounts.
 * Connecting anew and updating share one function that turns the camel-case input into the
 * snake-case body, so both treat scope and left-out fields alike.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { accountsPath, type AutoReplyMode, type SocialScopeType } from "./social-accounts";

type Id = string | number | null;

/**
 * A partial change: an undefined field is left out of the request, whereas null is sent as a
 * value.
 */
export interface AccountUpdate {
  /**
   * The version that the change is based on, by which a change made meanwhile by somebody else can
   * be noticed.
   */
  lockVersion?: number;
  scopeType?: SocialScopeType;
  eventId?: Id;
  seriesId?: Id;
  venueId?: Id;
  inboxSettings?: {
    bridgeEnabled?: boolean;
    autoReplyMode?: AutoReplyMode;
    eventIdHint?: Id;
    conciergeWidgetId?: Id;
  };
  publishingSettings?: { requireApproval: boolean };
}

/** Nothing is sent of what isn't given; an account stands for one thing at a time. */
function socialAccountUpdateBody(input: AccountUpdate): Record<string, unknown> {
  const { lockVersion, scopeType, inboxSettings: inbox, publishingSettings } = input;
  // With scopeType "venue", venueId 12 and a leftover eventId 7, the body has venue_id 12 and
  // event_id null. A missing id becomes null as well, through the default.
  const idFor = (scope: SocialScopeType, id: Id = null) => (scopeType === scope ? id : null);
  // Drops undefined alone; null, false and "" stay, so that a switch can be turned off and an id
  // emptied.
  const given = (values: Record<string, unknown>) =>
    Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined));
  // Without a scopeType the spread adds nothing, so ids given without it aren't sent. The settings
  // groups are filtered the same way: a missing one is undefined and falls out here.
  return given({
    lock_version: lockVersion,
    ...(scopeType && {
      scope_type: scopeType,
      event_id: idFor("event", input.eventId),
      series_id: idFor("series", input.seriesId),
      venue_id: idFor("venue", input.venueId),
    }),
    inbox_settings:
      inbox &&
      given({
        bridge_enabled: inbox.bridgeEnabled,
        auto_reply_mode: inbox.autoReplyMode,
        event_id_hint: inbox.eventIdHint,
        concierge_widget_id: inbox.conciergeWidgetId,
      }),
    publishing_settings: publishingSettings && { require_approval: publishingSettings.requireApproval },
  });
}

const Authorization = record({ authorizeUrl: text });

export const SocialAccountsService = {
  /** The address at which the network asks its user; for a known account it renews the sign-in. */
  connectAddress: async (brandId: string, request: { accountId: number } | { mode: string; scope: AccountUpdate }) => {
    // The presence of mode tells the two kinds of request apart.
    const body =
      "mode" in request
        ? { connection_mode: request.mode, ...socialAccountUpdateBody(request.scope) }
        : { account_id: request.accountId };
    return readAnswer(Authorization, await apiClient.post(`${accountsPath(brandId)}/connect`, body)).authorizeUrl;
  },
  refresh: (brandId: string, accountId: number, attempt: Attempt) =>
    apiClient.post(`${accountsPath(brandId)}/${accountId}/refresh`, {}, attempt),
  // Takes the whole input through the same body builder, so pass scopeType whenever an id of the
  // scope is to change.
  update: (brandId: string, accountId: number, input: AccountUpdate, attempt: Attempt) =>
    apiClient.patch(`${accountsPath(brandId)}/${accountId}`, socialAccountUpdateBody(input), attempt),
  disconnect: (brandId: string, accountId: number, attempt: Attempt) =>
    apiClient.post(`${accountsPath(brandId)}/${accountId}/disconnect`, {}, attempt),
};
