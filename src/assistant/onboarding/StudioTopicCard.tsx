/*
 * Draws one topic as waiting or as understood, with its summary. The version present at the first
 * draw is remembered, and a different one counts as news and gets the animated classes. The key on
 * the list item mounts it afresh for each version, which replays the animation while the
 * remembered version survives in the component.
 */
import { CalendarDays, Check, Fingerprint, MessageCircle, Palette, Target, Users } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import type { StudioTopic, TopicKey } from "./studio";

const ICONS = {
  identity: Fingerprint,
  audience: Users,
  events: CalendarDays,
  voice: MessageCircle,
  look: Palette,
  goals: Target,
};

export function StudioTopicCard({ topicKey, topic }: { topicKey: TopicKey; topic: StudioTopic | undefined }) {
  const { t } = useTranslation("agent");
  // What was known when the screen opened is no news.
  const [known, setKnown] = useState(topic?.version);
  // After a fresh start the topic is gone, so the remembered version goes too; learning version 1
  // again is then news. The check on `known` stops this from setting state on every draw.
  if (!topic && known !== undefined) setKnown(undefined);
  // `known` does not move up to the new version, so the classes stay on and later redraws do not
  // restart the animation.
  const isNews = !!topic && topic.version !== known;
  const TopicIcon = topic ? Check : ICONS[topicKey];
  return (
    <li
      key={topic?.version}
      data-topic-state={topic ? "understood" : "waiting"}
      className={cn(
        "tw:flex tw:gap-3 tw:rounded-card tw:border tw:p-3",
        topic ? "tw:border-positive-line tw:bg-positive-soft" : "tw:border-line",
        isNews && "studio-flare",
      )}
    >
      <span
        className={cn(
          "tw:grid tw:size-8 tw:shrink-0 tw:place-items-center tw:rounded-full",
          topic ? "tw:bg-positive tw:text-white" : "tw:bg-sunken tw:text-ink-soft",
          isNews && "studio-pop",
        )}
      >
        <TopicIcon aria-hidden size={16} />
      </span>
      <div className="tw:min-w-0">
        <h3 className="tw:text-base tw:font-medium">{t(`onboarding.topics.${topicKey}.title`)}</h3>
        <p className="tw:line-clamp-3 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
          {topic ? topic.summary : t(`onboarding.topics.${topicKey}.waiting`)}
        </p>
      </div>
    </li>
  );
}
