/*
 * Shows the embedded video in a modal layer and asks the browser to fill the screen as soon as it
 * is mounted. One ref records whether this player asked for full screen, and that decides both
 * whether leaving it closes the player and whether unmounting ends it. Where full screen is
 * refused, the video plays on in the layer.
 */
import { Maximize, X } from "lucide-react";
import { useEffect, useEffectEvent, useRef } from "react";
import { IconButton, useModalDialogStack } from "../../../../shell/ui";

type VideoPlayerProps = { title: string; embedUrl: string; onClose: () => void };

/** Plays the recipe's video over the whole screen. Leaving full screen closes it, and so does every way back. */
export function VideoPlayer({ title, embedUrl, onClose }: VideoPlayerProps) {
  const { overlayRef, panelRef } = useModalDialogStack(true, onClose);
  const hasAsked = useRef(false);
  // Lets the listener, which is set up once, call the newest callback.
  const close = useEffectEvent(onClose);

  const fillScreen = useEffectEvent(() => {
    // A full screen that is already on was not asked for here, so the ref stays false and closing
    // leaves it alone.
    if (document.fullscreenElement || !document.fullscreenEnabled) return;
    hasAsked.current = true;
    document.documentElement.requestFullscreen().catch(() => {
      // After a refusal, a later full screen of the embedded player itself can end without closing
      // this one.
      hasAsked.current = false;
    });
  });

  useEffect(() => {
    fillScreen();
    const followScreen = () => {
      // The event also fires on entering; only the end of a full screen asked for here goes on to
      // close.
      if (document.fullscreenElement || !hasAsked.current) return;
      hasAsked.current = false;
      close();
    };
    document.addEventListener("fullscreenchange", followScreen);
    return () => {
      // The listener goes first, or the exit below would call the close callback once more.
      document.removeEventListener("fullscreenchange", followScreen);
      if (hasAsked.current && document.fullscreenElement) document.exitFullscreen().catch(() => {});
      hasAsked.current = false;
    };
  }, []);

  return (
    <div ref={overlayRef} className="pv-video-layer">
      <section
        ref={panelRef}
        className="pv-video-player"
        role="dialog"
        aria-modal="true"
        aria-label={`Original video for ${title}`}
        tabIndex={-1}
      >
        <header>
          <strong title={title}>{title}</strong>
          <IconButton aria-label="Enter full screen" title="Full screen" onClick={fillScreen}>
            <Maximize />
          </IconButton>
          <IconButton aria-label="Close original video" title="Close video" onClick={onClose}>
            <X />
          </IconButton>
        </header>
        <iframe
          src={embedUrl}
          title={`YouTube video: ${title}`}
          allow="autoplay; encrypted-media; fullscreen; picture-in-picture"
          allowFullScreen
          referrerPolicy="strict-origin-when-cross-origin"
        />
      </section>
    </div>
  );
}
