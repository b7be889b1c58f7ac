import type { ComponentPropsWithRef, MouseEvent, ReactNode } from "react";
import { joinClasses } from "./classes";

type ButtonProps = ComponentPropsWithRef<"button">;

export type LoadingButtonProps = ButtonProps & {
  fullWidth?: boolean;
  /** Busy: presses do nothing, and a spinner turns before the text. The focus stays, as it wouldn't if disabled. */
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
  onClick,
  ...button
}: LoadingButtonProps): ButtonProps {
  return {
    ...button,
    className: joinClasses(fullWidth && "pv-full-width", className),
    disabled: disabled && !loading,
    "aria-disabled": loading || undefined,
    "aria-busy": loading || undefined,
    onClick: loading ? ignorePress : onClick,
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

/** Nor does it send its form, also when Enter is pressed in a field. */
function ignorePress(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
