/*
 * Lists Orin's skills and tools for the current event in two tabs, with one search over both. Both
 * lists are requested on opening and stay mounted, with the unselected tab merely hidden. Skill
 * rows report unsaved instructions to the guard, which also handles the closing of the modal and
 * supplies its question. Without canConfigureOrin the same rows appear, but without their buttons.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { searchFor } from "@/kit/values/typed-search";
import { useGuardedClose } from "../useGuardedClose";
import { useWorkspace } from "../useWorkspace";
import { SkillRow } from "./SkillRow";
import { skillsQuery } from "./skill-overrides";
import { ToolRow } from "./ToolRow";
import { toolsQuery } from "./tools";

/** What Orin does for this event by herself, and what she can do when asked. */
export function OrinSettingsDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  const { brandId, eventId, permissions } = useWorkspace();
  const [tab, setTab] = useState<"skills" | "tools">("skills");
  // Shared by the tabs, so a search typed under skills still applies after switching to tools.
  const [search, setSearch] = useState("");
  const skills = useQuery(skillsQuery(brandId, eventId));
  const tools = useQuery(toolsQuery(brandId, eventId));
  const guard = useGuardedClose(onClose);
  const mayEdit = permissions.canConfigureOrin;

  // Renders the rows of either tab. A row that doesn't match is passed on as hidden instead of
  // being filtered out, since unmounting it would lose an open editor and its text. With three
  // rows and one match, three are rendered and two of them are hidden.
  function listed<Row extends { slug: string; name: string; description: string }>(
    rows: Row[],
    show: (row: Row, isHidden: boolean) => ReactNode,
  ) {
    const has = searchFor(search);
    // Name and description are searched as one string, so words may match in either.
    const isFound = ({ name, description }: Row) => has(`${name} ${description}`);
    return (
      <>
        <ul className="tw:divide-y tw:divide-line">{rows.map((row) => show(row, !isFound(row)))}</ul>
        {!rows.some(isFound) && <p className="tw:text-ink-soft">{t("noMatches")}</p>}
      </>
    );
  }
  const loading = <LoadingBar size="sm" title={t("loading")} />;

  // A click beside the modal doesn't close it, so a stray click can't end the editing. Other ways
  // of closing go through guard.close, and the guard's question is rendered along with the modal.
  return (
    <BaseModal
      isOpen
      destroyOnClose
      size="lg"
      title={t("title")}
      shouldCloseOnOverlayClick={false}
      onClose={guard.close}
      additionalContent={guard.question}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {!mayEdit && <Callout>{t("ownersOnly")}</Callout>}
        <TabsGroup
          variant="sections"
          aria-label={t("title")}
          tabs={[
            { value: "skills", label: t("skillsTab") },
            { value: "tools", label: t("toolsTab") },
          ]}
          selectedValue={tab}
          onChange={setTab}
        />
        <p className="tw:text-ink-soft">{t(`${tab}Explainer`)}</p>
        <SearchInput value={search} onChange={setSearch} placeholder={t("searchPlaceholder")} />
        {/* Both stay, so that no typed instructions are lost by a look at the other. */}
        <div hidden={tab !== "skills"}>
          <LoadState of={skills} loading={loading}>
            {(rows) =>
              listed(rows, (skill, isHidden) => (
                <SkillRow
                  key={skill.slug}
                  skill={skill}
                  isHidden={isHidden}
                  mayEdit={mayEdit}
                  onUnsaved={guard.onUnsaved}
                />
              ))
            }
          </LoadState>
        </div>
        <div hidden={tab !== "tools"}>
          <LoadState of={tools} loading={loading}>
            {(rows) =>
              listed(rows, (tool, isHidden) => (
                <ToolRow key={tool.slug} tool={tool} isHidden={isHidden} mayEdit={mayEdit} />
              ))
            }
          </LoadState>
        </div>
      </div>
    </BaseModal>
  );
}
