/*
 * Renders a checkbox that records whether this computer is shared, with a hint worded for the
 * desktop or the browser. The setting lives in the shared-computer module, and the state here is a
 * copy that drives the checkbox.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { isSharedComputer, setSharedComputer } from "@/kernel/session/shared-computer";
import { Hint } from "@/kit/popups/Hint";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";

export function SharedComputerChoice({ className }: { className?: string }) {
  const { t } = useTranslation("auth");
  const hintId = useId();
  // Read when the component mounts; a change made elsewhere afterwards does not reach this
  // checkbox.
  const [isShared, setIsShared] = useState(isSharedComputer);
  return (
    <div className={className}>
      <TwCheckbox
        name="sharedComputer"
        label={t("sharedComputer.label")}
        checked={isShared}
        aria-describedby={hintId}
        onChange={({ target }) => {
          setSharedComputer(target.checked);
          setIsShared(target.checked);
        }}
      />
      <Hint id={hintId} className="tw:pl-7">
        {t(isDesktop() ? "sharedComputer.hintDesktop" : "sharedComputer.hint")}
      </Hint>
    </div>
  );
}
