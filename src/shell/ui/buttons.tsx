import type { ComponentPropsWithRef, ReactNode } from "react";
import { joinClasses } from "./classes";

type ButtonProps = ComponentPropsWithRef<"button">;

export type LoadingButtonProps = ButtonProps & {
  fullWidth?: boolean;
  /** Busy: the button can't be pressed and turns a spinner before its text. */
  loading?: boolean;
  /** The text while busy; without one the button keeps its own. */
  loadingLabel?: ReactNode;
};

export function ActionButtonPrimary({ className, type = "button", ...button }: ButtonProps) {
  return (
    <button {...button} type={type} className={joinClasses("pv-action-button pv-action-button-primary", className)} />
  );
}

export function ActionButtonSecondary({ className, type = "button", ...button }: ButtonProps) {
  return (
    <button {...button} type={type} className={joinClasses("pv-action-button pv-action-button-secondary", className)} />
  );
}

export function IconButton({ className, type = "button", ...button }: ButtonProps) {
  return <button {...button} type={type} className={joinClasses("pv-icon-button", className)} />;
}

export function PrimaryButton(props: LoadingButtonProps) {
  return <ActionButtonPrimary {...whileLoading(props)} />;
}

export function SecondaryButton(props: LoadingButtonProps) {
  return <ActionButtonSecondary {...whileLoading(props)} />;
}

function whileLoading({
  children,
  className,
  disabled = false,
  fullWidth = false,
  loading = false,
  loadingLabel,
  ...button
}: LoadingButtonProps): ButtonProps {
  return {
    ...button,
    className: joinClasses(fullWidth && "pv-full-width", className),
    disabled: disabled || loading,
    "aria-busy": loading || undefined,
    children: loading ? (
      <>
        <span className="pv-button-spinner" aria-hidden="true" />
        {loadingLabel || children}
      </>
    ) : (
      children
    ),
  };
}
