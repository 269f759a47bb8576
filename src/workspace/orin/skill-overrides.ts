import { apiClient } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite, type Attempt, type WriteOptions } from "@/kernel/form/useWrite";
import { describeEventManagementFailure } from "../describe-failure";

/** "extend" adds instructions to what the brand says; "disable" turns the skill off. */
export type InheritanceMode = "extend" | "disable";

const SkillOverride = record({ id, inheritanceMode: textOr("extend"), hasInstructions: flag });
/** How an event differs from its brand in one of Orin's skills. */
export type SkillOverride = Infer<typeof SkillOverride>;

const OrinSkill = record({
  slug: id,
  name: text,
  description: text,
  override: optional(SkillOverride),
  /** What the instructions may start with. */
  simulatorInstructions: optional(text),
});
/** Work that Orin does by herself. */
export type OrinSkill = Infer<typeof OrinSkill>;

const skillsPath = (brandId: string, eventId: string) => `brand/${brandId}/event/${eventId}/skills`;

export const skillsQuery = (brandId: string, eventId: string) =>
  listQuery({ path: skillsPath(brandId, eventId), of: OrinSkill });

export const instructionsQuery = (brandId: string, eventId: string, overrideId: string) =>
  recordQuery({ path: `${skillsPath(brandId, eventId)}/${overrideId}`, of: record({ content: text }) });

interface WantedOverride {
  /** Left out where the skill stays on or off. */
  mode?: InheritanceMode;
  /** Left out where the instructions stay as they are. */
  content?: string;
}

interface PlanStep {
  kind: "create" | "update" | "delete";
  id?: string;
  mode?: InheritanceMode;
  content?: string;
}

/** What takes an event's override from how it is to how it should be. */
export function planOverride(current: SkillOverride | null, { mode: wanted, content }: WantedOverride): PlanStep[] {
  const mode = wanted ?? (current?.inheritanceMode === "disable" ? "disable" : "extend");
  const hasInstructions = content === undefined ? !!current?.hasInstructions : content !== "";
  if (mode === "extend" && !hasInstructions) return current ? [{ kind: "delete", id: current.id }] : [];
  if (!current) return [{ kind: "create", mode, content }];
  if (content === undefined && current.inheritanceMode === mode) return [];
  return [{ kind: "update", id: current.id, mode, content }];
}

async function overrideNow(brandId: string, eventId: string, slug: string): Promise<SkillOverride | null> {
  const skills = await queryClient.fetchQuery({ ...skillsQuery(brandId, eventId), staleTime: 0 });
  return skills.find((skill) => skill.slug === slug)?.override ?? null;
}

/** What a colleague may have written since; nothing where there are no instructions. */
export async function instructionsNow(brandId: string, eventId: string, slug: string): Promise<string | undefined> {
  const override = await overrideNow(brandId, eventId, slug);
  if (!override?.hasInstructions) return undefined;
  return (await queryClient.fetchQuery({ ...instructionsQuery(brandId, eventId, override.id), staleTime: 0 })).content;
}

interface SkillChange {
  slug: string;
  name: string;
  next: WantedOverride;
}

export function useSaveEventSkillOverride(
  brandId: string,
  eventId: string,
  options?: Pick<WriteOptions<SkillChange, void>, "success">,
) {
  const path = skillsPath(brandId, eventId);

  function take({ kind, id: overrideId, mode, content }: PlanStep, { slug, name }: SkillChange, attempt: Attempt) {
    const body = { inheritance_mode: mode, content };
    if (kind === "delete") return apiClient.delete(`${path}/${overrideId}`, attempt);
    if (kind === "update") return apiClient.patch(`${path}/${overrideId}`, body, attempt);
    return apiClient.post(path, { slug, name, ...body }, attempt);
  }

  return useWrite({
    async write(change: SkillChange, attempt) {
      try {
        const current = await overrideNow(brandId, eventId, change.slug);
        for (const step of planOverride(current, change.next)) await take(step, change, attempt);
      } finally {
        // Also after a failure, to show what the server holds.
        await refresh({ path });
      }
    },
    failure: (failure) => describeEventManagementFailure(failure),
    ...options,
  });
}
