/*
 * Offers a searchable choice of the event, brand or tour that a collective wants to sell for.
 * Typed text goes through `searchHostOptions`, which asks the endpoint of the host type and turns
 * the answer into options whose value is the host's id.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { id, list, parse, record, text } from "@/kernel/api/record";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import type { HostType } from "./collective";

const MOST_OPTIONS = 25;
const PLACEHOLDERS = { event: "searchEvent", brand: "searchBrand", tour: "searchTour" };

const Host = record({ id, displayName: text, name: text });

/**
 * The three endpoints differ in the name of the search parameter and in how the size is limited.
 * The brand request carries no limit, which is why the caller cuts the list as well.
 */
function askFor(hostType: HostType, search: string | undefined) {
  if (hostType === "brand") return apiClient.get("brands/", { params: { compact: 1, search_query: search } });
  if (hostType === "tour") return apiClient.get("tours", { params: { page: 1, limit: MOST_OPTIONS, search } });
  return apiClient.get("events/", { params: { search_query: search, limit: MOST_OPTIONS, compact: "event-list" } });
}

async function searchHostOptions(hostType: HostType, search: string) {
  // Text of nothing but spaces counts as no search.
  const { data: body } = await askFor(hostType, search.trim() || undefined);
  const hosts = parse(list(Host), readList(readRecord(body).data)).slice(0, MOST_OPTIONS);
  // The id is in the label to tell hosts of the same name apart. With an empty display name,
  // "Winter" with id 5 reads "Winter (#5)".
  return hosts.map((host) => ({ value: host.id, label: `${host.displayName || host.name} (#${host.id})` }));
}

interface HostPickerProps {
  hostType: HostType;
  value: string;
  onChange: (hostId: string) => void;
  id?: string;
  error?: string;
  disabled?: boolean;
}

/**
 * The key on the select remounts it when the host type changes, so text typed for an event isn't
 * kept for a brand. The type is in the source's key too, which keeps their results apart.
 */
export function HostPicker({ hostType, ...select }: HostPickerProps) {
  const { t } = useTranslation("collectives", { keyPrefix: "engage" });
  return (
    <SearchSelect
      key={hostType}
      {...select}
      isClearable
      searchDelay={400}
      placeholder={t(PLACEHOLDERS[hostType])}
      source={{
        key: ["collective-hosts", hostType],
        // Reports no further pages: a host beyond the first 25 is reached by typing more, not by
        // scrolling.
        search: async (typed) => ({ options: await searchHostOptions(hostType, typed), hasMore: false }),
      }}
    />
  );
}
