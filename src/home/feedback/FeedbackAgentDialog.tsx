/*
 * Holds one feedback agent for both chat and voice, so messages and a pending question survive the
 * switch from a call to the chat. The relay ref is shared between the agent and the voice panel,
 * which fills it while mounted.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DashboardFeedbackVoicePanel } from "./DashboardFeedbackVoicePanel";
import type { FeedbackVoiceRelayRef } from "./feedback";
import { FeedbackChat } from "./FeedbackChat";
import { useFeedbackAgent } from "./useFeedbackAgent";

interface Props {
  startsWith: "chat" | "voice";
  onClose: (isRecorded: boolean) => void;
}

export function FeedbackAgentDialog({ startsWith, onClose }: Props) {
  const { t } = useTranslation();
  // startsWith counts only on the first render; afterwards the switch goes one way, from voice to
  // chat.
  const [way, setWay] = useState(startsWith);
  const context = { brand_id: null, event_id: null, page: location.pathname };
  const relay: FeedbackVoiceRelayRef = useRef(null);
  const agent = useFeedbackAgent(context, relay);
  // Each way of closing tells the parent whether feedback was recorded.
  const close = () => onClose(agent.recorded);
  return (
    <BaseModal isOpen onClose={close} shouldCloseOnOverlayClick={false} title={t("dashboardFeedback.dialogTitle")}>
      {way === "chat" ? (
        <FeedbackChat agent={agent} onClose={close} />
      ) : (
        <DashboardFeedbackVoicePanel
          context={context}
          feedbackAgent={agent}
          feedbackVoiceRelayRef={relay}
          onClose={close}
          onUseChat={() => setWay("chat")}
        />
      )}
    </BaseModal>
  );
}
