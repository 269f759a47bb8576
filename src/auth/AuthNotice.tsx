import { Callout, type CalloutProps } from "@/kit/status/Callout";

/** News of a sign-in page that is no failure; screen readers say it when they pause. */
export function AuthNotice({ role = "status", iconName = "tick-circle", ...rest }: CalloutProps) {
  return <Callout role={role} iconName={iconName} {...rest} />;
}
