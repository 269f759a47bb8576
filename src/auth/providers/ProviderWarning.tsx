import { Callout } from "@/kit/status/Callout";

/** Why the button above did not sign anybody in. */
export function ProviderWarning({ message }: { message?: string }) {
  if (!message) return null;
  return (
    <Callout role="alert" iconName="warning" className="tw:mt-2">
      <p>{message}</p>
    </Callout>
  );
}
