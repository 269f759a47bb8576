import { Component, type ErrorInfo, type ReactNode } from "react";
import { SectionErrorFallback } from "./SectionErrorFallback";

interface ErrorBoundaryProps {
  children?: ReactNode;
  /** Names the section in the message and in the console. */
  label?: string;
  /** What has failed is tried again when this changes. */
  resetKey?: unknown;
  fallback?: (error: Error, reset: () => void, label?: string) => ReactNode;
  onError?: (error: Error, info: ErrorInfo, label?: string) => void;
}

/** Keeps a section that fails to draw from taking the page down. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { error: Error | null }> {
  override state = { error: null };

  static getDerivedStateFromError(thrown: unknown) {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown ?? "")) };
  }

  override componentDidCatch(error: Error, info: ErrorInfo) {
    const { label, onError } = this.props;
    try {
      onError?.(error, info, label);
    } catch {
      // A reporter that fails must not hide the fallback.
    }
    console.error(`[ErrorBoundary${label ? ` — ${label}` : ""}]`, error, info.componentStack);
  }

  override componentDidUpdate({ resetKey }: ErrorBoundaryProps, { error }: { error: Error | null }) {
    if (error && resetKey !== this.props.resetKey) this.reset();
  }

  reset = () => this.setState({ error: null });

  override render() {
    const { children, label, fallback } = this.props;
    const { error } = this.state;
    if (!error) return children;
    return (
      fallback?.(error, this.reset, label) ?? <SectionErrorFallback error={error} reset={this.reset} label={label} />
    );
  }
}
