import type { SelectOption } from "@/kit/select/Select";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { field, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import type { OptionSource } from "@/kernel/pickers/SearchSelect";

const Sent = record({ id: number, displayName: text, email: text });

/** Somebody of the brand's team who can be given work on its social media. */
export type WorkItemAssignee = Infer<typeof Sent>;

/** Null for a record without an id or a name. */
export const Assignee = field((value): WorkItemAssignee | null => {
  const { id, displayName, email } = parse(Sent, value);
  const person = { id, displayName: displayName.trim(), email: email.trim() };
  return Number.isSafeInteger(id) && id > 0 && person.displayName ? person : null;
});

export interface AssigneeOption extends SelectOption {
  value: string;
  person?: WorkItemAssignee;
}

export const toAssigneeOption = (person: WorkItemAssignee): AssigneeOption => ({
  value: String(person.id),
  label: person.displayName,
  person,
});

const LIMIT = 25;

/** The people whom work can be given to. The server names the first that match, and `moreResults` asks for more letters. */
export const assigneeSource = (brandId: string, moreResults: string): OptionSource<AssigneeOption> => ({
  key: ["brand", brandId, "social", "work-assignees"],
  async search(search) {
    const params = { search, limit: LIMIT };
    const { data } = await apiClient.get(`brand/${brandId}/social/work-items/assignees`, { params });
    const { rows, hasMore } = readPage(optional(Assignee), data, "assignees");
    const options = rows.filter((person) => person !== null).map(toAssigneeOption);
    return {
      options: hasMore ? [...options, { value: "more", label: moreResults, disabled: true }] : options,
      hasMore: false,
    };
  },
});
