import { Callout } from "@/kit/status/Callout";

/** Why the wizard can't go on; the first message leads. */
export function Problem({ messages }: { messages: readonly string[] }) {
  if (messages.length === 0) return null;
  return (
    <Callout iconName="error-circle" role="alert">
      <div className="tw:flex tw:flex-col tw:gap-1">
        {messages.map((message, index) => (
          <p key={index} className="tw:first:font-medium">
            {message}
          </p>
        ))}
      </div>
    </Callout>
  );
}
