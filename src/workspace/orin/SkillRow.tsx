/*
 * Shows one skill with its state, a button to turn it on or off, and an editor for its
 * instructions that opens below. Both the button and the editor save through the same
 * useSaveEventSkillOverride: the button sends just a mode, the editor just the content. The part
 * left out tells the save to keep that side as it is.
 */
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { useWorkspace } from "../useWorkspace";
import { OrinInstructionsEditor } from "./OrinInstructionsEditor";
import { SettingRow } from "./SettingRow";
import { useSaveEventSkillOverride, type OrinSkill } from "./skill-overrides";

/**
 * Badge variants, keyed by the state worked out in SkillRow.
 */
const LOOKS = { on: "success", off: "silver", changed: "orin" } as const;

interface SkillRowProps {
  skill: OrinSkill;
  isHidden: boolean;
  mayEdit: boolean;
  onUnsaved: (isUnsaved: boolean) => void;
}

export function SkillRow({ skill, isHidden, mayEdit, onUnsaved }: SkillRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  const { brandId, eventId } = useWorkspace();
  const [isWriting, setWriting] = useState(false);
  const writeButton = useRef<HTMLElement>(null);
  const { slug, name, description, override: current } = skill;
  const isOff = current?.inheritanceMode === "disable";
  // Off comes first: a disabled override that still has instructions shows as "off", not
  // "changed". An extending override gives "changed", and no override gives "on".
  const state = isOff ? "off" : current ? "changed" : "on";
  const save = useSaveEventSkillOverride(brandId, eventId, {
    success(_, { next }) {
      // Compared with undefined because an empty content is a real change, the removal of the
      // instructions.
      if (next.content !== undefined) return t("instructionsSaved");
      return t(next.mode === "disable" ? "turnedOff" : "turnedOn", { name });
    },
  });

  // The write button isn't rendered while the editor is open, so its ref is empty. flushSync
  // renders it before the next line, which can then put the focus back on it.
  function close(): void {
    flushSync(() => setWriting(false));
    writeButton.current?.focus();
  }

  // The on/off button shows as loading just for its own change. A pending save with content
  // belongs to the editor.
  return (
    <SettingRow
      isHidden={isHidden}
      name={name}
      description={description}
      badges={<Badge size="small" variant={LOOKS[state]} text={t(`state.${state}`)} />}
      actions={
        mayEdit && (
          <>
            {!isWriting && (
              <Button ref={writeButton} size="sm" variant="tertiary" onClick={() => setWriting(true)}>
                {t("editInstructions")}
              </Button>
            )}
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={save.pendingInput?.next.content === undefined && save.isPending}
              onClick={() => save.start({ slug, name, next: { mode: isOff ? "extend" : "disable" } })}
            >
              {t(isOff ? "turnOn" : "turnOff")}
            </Button>
          </>
        )
      }
    >
      {isWriting && (
        <OrinInstructionsEditor
          brandId={brandId}
          eventId={eventId}
          skill={skill}
          onUnsaved={onUnsaved}
          onCancel={close}
          onSave={async (content) => {
            // The editor closes after the save has resolved. Were it to reject, close wouldn't run
            // and the typed text would stay.
            await save({ slug, name, next: { content } });
            close();
          }}
        />
      )}
    </SettingRow>
  );
}
