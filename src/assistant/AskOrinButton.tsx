import { useTranslation } from "react-i18next";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { hasAgentAccess } from "./agent-access";
import { openAssistantWithPrompt } from "./open-assistant";

interface AskOrinButtonProps {
  /** Called at the click, so the prompt tells what is on screen then. */
  buildPrompt: () => string;
  /** In place of the launcher's words. */
  label?: string;
  className?: string;
  walkthroughId?: string;
}

/** Hands the assistant a question about the page. Needs the `agent` catalogue. */
export function AskOrinButton({ buildPrompt, label, className, walkthroughId }: AskOrinButtonProps) {
  const { t } = useTranslation("agent");
  if (!hasAgentAccess(useFrameNavigation().viewer.user)) return null;
  return (
    <Button
      variant="tertiary"
      startIcon={<Icon name="intelligence" size={16} />}
      className={className}
      data-walkthrough={walkthroughId}
      onClick={() => openAssistantWithPrompt(buildPrompt())}
    >
      {label ?? t("launcher.label")}
    </Button>
  );
}
