/*
 * Reads and changes a brand's connections to marketing tools. Records turn the server's loose
 * answers into typed ones, queries load them, and the paths grow from one base, so that reads and
 * writes of a connection meet at the same address. The two update hooks go through
 * useOptimisticWrite, which changes the cached answer before the server has agreed; the calls in
 * MarketingConnectionsApi leave the cache to their callers. CRM settings are read from the
 * crm-sync answer but written to the connection itself.
 */
import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isObject, readList } from "@/kernel/api/loose-values";
import {
  dictionary,
  field,
  flag,
  id,
  moment,
  number,
  oneOf,
  optional,
  parse,
  readAnswer,
  record,
  text,
  toSnakeCase,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";

const MarketingKeyField = record({ name: text, label: text, required: flag, secret: flag, helpUrl: text });

/**
 * Entries of keyFields that aren't objects are dropped before parsing, so a stray value in the
 * list doesn't become a field.
 */
const ProviderRecord = record({
  provider: text,
  displayName: text,
  authType: oneOf("oauth", "key"),
  category: text,
  keyFields: field((value) =>
    readList(value)
      .filter(isObject)
      .map((one) => parse(MarketingKeyField, one)),
  ),
  capabilities: record({
    oauth: flag,
    apiKey: flag,
    audiences: flag,
    ecommerce: flag,
    webhooks: flag,
    mergeFields: flag,
    tags: flag,
    crm: flag,
  }),
});
export type MarketingProvider = Infer<typeof ProviderRecord>;
/**
 * A provider sent without a display name goes by its provider key: an empty displayName for
 * "brevo" reads as "brevo".
 */
export const MarketingProvider = field((value): MarketingProvider => {
  const read = parse(ProviderRecord, value);
  return { ...read, displayName: read.displayName || read.provider };
});

/**
 * Kept apart from the connection so that an update can be typed as some of these settings and
 * nothing else; an id or a status doesn't fit into it.
 */
const SyncSettings = record({
  audienceId: text,
  syncBuyers: flag,
  syncOptins: flag,
  syncEcommerce: flag,
  sendViaMarketingPlatform: flag,
  hideNewsletterForm: flag,
});
type MarketingConnectionUpdate = Partial<Infer<typeof SyncSettings>>;

/**
 * The flag is also accepted under the name connected. It is optional so that an unsent flag stays
 * null and can be told from false, which isConnected depends on.
 */
const MarketingConnection = record(
  {
    id,
    provider: text,
    name: text,
    status: oneOf("pending", "connected", "disconnected", "error"),
    isConnected: optional(flag),
    lastSyncedAt: moment,
    lastError: text,
    ...SyncSettings.fields,
  },
  { otherNames: { isConnected: "connected" } },
);
export type MarketingConnection = Infer<typeof MarketingConnection>;

/** Whether a tool is connected: its flag tells or, where none is sent, its status. */
export const isConnected = (tool: { isConnected: boolean | null; status: string | null }): boolean =>
  tool.isConnected ?? tool.status === "connected";

/**
 * Read both from crmSyncQuery and from the answer to startCrmSync, so the two have to keep the
 * same shape.
 */
const CrmSyncStatus = record({
  lastRun: optional(
    record({
      status: text,
      contactsSent: number,
      activitiesSent: number,
      finishedAt: moment,
      errorCode: text,
      errorDetail: text,
      skippedCount: number,
      failedCount: number,
    }),
  ),
  settings: record({ fieldMapping: dictionary(text), choices: dictionary(flag) }),
  alreadyRunning: flag,
});
export type CrmSyncStatus = Infer<typeof CrmSyncStatus>;

const Audience = record({ id, name: text, memberCount: optional(number) });

const baseOf = (brandId: string) => `brands/${brandId}/marketing-platform`;
export const connectionsPath = (brandId: string) => `${baseOf(brandId)}/connections`;

/** Names one connection of a brand. */
export interface ConnectionRef {
  brandId: string;
  connectionId: string;
}
const pathOf = ({ brandId, connectionId }: ConnectionRef) => `${connectionsPath(brandId)}/${connectionId}`;

export const providersQuery = (brandId: string) =>
  listQuery({ path: `${baseOf(brandId)}/providers`, of: MarketingProvider });
export const connectionsQuery = (brandId: string) =>
  listQuery({ path: connectionsPath(brandId), of: MarketingConnection });
export const crmSyncQuery = (ref: ConnectionRef) => recordQuery({ path: `${pathOf(ref)}/crm-sync`, of: CrmSyncStatus });
export const crmFieldsQuery = (ref: ConnectionRef) =>
  listQuery({ path: `${pathOf(ref)}/crm-fields`, of: record({ name: text, label: text }) });

/** With `refresh` the platform asks the provider again. */
export const audiencesQuery = (ref: ConnectionRef, refresh = false) =>
  listQuery({ path: `${pathOf(ref)}/audiences`, params: { refresh: Number(refresh) }, of: Audience });

/**
 * Sends just the values given, with their names in snake case: { syncBuyers: false } goes out as
 * sync_buyers: false, and no other setting is mentioned.
 */
const patch = (ref: ConnectionRef, values: object, attempt: Attempt) =>
  apiClient.patch(pathOf(ref), { data: { attributes: toSnakeCase(values) } }, attempt);

export const MarketingConnectionsApi = {
  // Resolves to the address where the user gives consent. The provider is encoded because it forms
  // a single segment of the path.
  async startAuthorize(brandId: string, provider: string) {
    const answer = await apiClient.get(`${baseOf(brandId)}/${encodeURIComponent(provider)}/authorize`);
    return readAnswer(record({ authorizeUrl: text }), answer).authorizeUrl;
  },
  // The credentials aren't renamed here, so the caller has to use the names the server expects,
  // such as api_key.
  connectWithCredentials: (brandId: string, provider: string, credentials: object, attempt: Attempt) =>
    apiClient.post(connectionsPath(brandId), { data: { attributes: { provider, credentials } } }, attempt),
  disconnect: (ref: ConnectionRef, attempt: Attempt) => apiClient.delete(pathOf(ref), attempt),
  startCrmSync: async (ref: ConnectionRef, attempt: Attempt) =>
    readAnswer(CrmSyncStatus, await apiClient.post(`${pathOf(ref)}/crm-sync`, {}, attempt)),
};

/** A write that shows at once and is taken back when it fails. Either way the server's copy is read again. */
function useOptimisticWrite<Data, Change>(options: {
  queryKey: QueryKey;
  apply: (data: Data, change: Change) => Data;
  write: (change: Change, attempt: Attempt) => Promise<unknown>;
  failure: string;
}) {
  const { queryKey, apply, write, failure } = options;
  const client = useQueryClient();
  return useWrite({
    async write(change: Change, attempt) {
      // A read already under way could land after the next lines and put the old value back on
      // screen, so it is cancelled first.
      await client.cancelQueries({ queryKey });
      // Undefined when nothing has been loaded yet. The change then isn't shown ahead, but it is
      // still written.
      const before = client.getQueryData<Data>(queryKey);
      if (before) client.setQueryData(queryKey, apply(before, change));
      try {
        await write(change, attempt);
      } catch (refusal) {
        // Puts back the answer from before the change. If there was none, setQueryData ignores
        // undefined and the cache stays empty.
        client.setQueryData(queryKey, before);
        // Thrown on so that useWrite learns of the failure and can report it.
        throw refusal;
      } finally {
        // Not awaited, so the write counts as finished without waiting for the new read.
        void client.invalidateQueries({ queryKey });
      }
    },
    failure,
  });
}

export const useUpdateMarketingConnection = (ref: ConnectionRef, failure: string) =>
  useOptimisticWrite({
    queryKey: connectionsQuery(ref.brandId).queryKey,
    // Replaces only the connection with this id, by a copy with the update laid over it; the list
    // itself must stay unchanged, because it is what a failure restores.
    apply: (all: MarketingConnection[], update: MarketingConnectionUpdate) =>
      all.map((one) => (one.id === ref.connectionId ? { ...one, ...update } : one)),
    write: (update, attempt) => patch(ref, update, attempt),
    failure,
  });

export const useUpdateCrmSettings = (ref: ConnectionRef, failure: string) =>
  useOptimisticWrite({
    queryKey: crmSyncQuery(ref).queryKey,
    // Merges each group by key, so that changing one choice keeps the rest: { a: true, b: true }
    // with { b: false } gives { a: true, b: false }. A group missing from the change spreads as
    // nothing and stays as it was.
    apply: ({ settings, ...status }: CrmSyncStatus, change: Partial<CrmSyncStatus["settings"]>) => ({
      ...status,
      settings: {
        fieldMapping: { ...settings.fieldMapping, ...change.fieldMapping },
        choices: { ...settings.choices, ...change.choices },
      },
    }),
    // The change is converted before it is nested, so fieldMapping goes out as field_mapping
    // inside crm_settings.
    write: (change, attempt) => patch(ref, { crmSettings: toSnakeCase(change) }, attempt),
    failure,
  });
