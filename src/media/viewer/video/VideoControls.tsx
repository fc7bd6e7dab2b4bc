/*
 * Draws the controls of a video: a scrubber row with its buttons and a large play button for the
 * paused state. Whether it plays is read from the player's own store, and both play buttons act on
 * the player directly. The sound takes the other way round: it comes in as a prop, and a press
 * only asks the owner for a new one. The row and the large button can also be used apart, as the
 * seamless viewer does, which puts them in different places.
 */
import { GlassBackground } from "@/design/controls/GlassBackground";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { useStore } from "@/lib/useStore";
import type { VideoPlayer, VideoSound } from "@/platform/videoPlayer";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { pictureInPictureAvailable } from "../pip/pipAttempts";
import { nextRate, rateLabel, toggleVideo } from "./playback";
import { VideoScrubber } from "./VideoScrubber";
import styles from "./video.module.css";

interface VideoControlsProps {
  player: VideoPlayer;
  /**
   * Owned by the caller. The labels and symbols show this value, not what the player reports, so
   * they change only once a new sound is passed in.
   */
  sound: VideoSound;
  /**
   * Takes the whole sound and not just the part that changed, since `useViewer` stores it in place
   * of the last one.
   */
  onSound: (sound: VideoSound) => void;
  onPip: () => void;
}

/**
 * The row stays while the video plays; its first button switches between pause and play.
 */
export function VideoRow({ player, sound, onSound, onPip }: VideoControlsProps) {
  const { strings } = useAppLanguage();
  const playing = useStore(player.state, (state) => state.playing);
  // A video of which only the sound can be played gets no picture-in-picture button, as it has no
  // picture to float. The button is also left out where the platform doesn't offer the feature.
  const soundOnly = useStore(player.state, (state) => state.soundOnly);
  const toggle = () => toggleVideo(player);
  // Both are needed because each button changes one and sends the other along: muting at rate 1.5
  // sends `{ muted: true, rate: 1.5 }`, and the speed button keeps the muting.
  const { muted, rate } = sound;
  return (
    <VideoScrubber
      player={player}
      leading={
        <NativeGlassButton
          appearance="plain"
          symbol={playing ? "pause" : "play"}
          label={playing ? strings.videoPause : strings.videoPlay}
          testID="video-row-toggle"
          onPress={toggle}
        />
      }
      trailing={
        <div className={styles.options} data-every-tap>
          <NativeGlassButton
            appearance="plain"
            compact
            className={styles.speed}
            title={rateLabel(rate)}
            label={`${strings.videoSpeed} ${rateLabel(rate)}`}
            testID="viewer-speed"
            onPress={() => onSound({ muted, rate: nextRate(rate) })}
          />
          <NativeGlassButton
            appearance="plain"
            symbol={muted ? "soundOff" : "soundOn"}
            label={muted ? strings.videoUnmute : strings.videoMute}
            testID="viewer-mute"
            onPress={() => onSound({ muted: !muted, rate })}
          />
          {pictureInPictureAvailable() && !soundOnly && (
            <NativeGlassButton
              appearance="plain"
              symbol="pip"
              label={strings.videoPip}
              testID="viewer-pip"
              onPress={onPip}
            />
          )}
        </div>
      }
    />
  );
}

/** The large button in the middle of a paused video. */
export function VideoTransport({ onPlay }: { onPlay: () => void }) {
  // Nothing here looks at the player, so whoever draws this button must leave it out while the
  // video plays.
  const { strings } = useAppLanguage();
  return (
    <div className={styles.transport} data-testid="video-transport">
      <Pressable
        label={strings.videoPlay}
        hitSlop={6}
        className={styles.play}
        testID="video-toggle"
        onPress={onPlay}
      >
        <GlassBackground radius={36} overMedia />
        <span className={styles.playGlyph}>
          <NativeControlIcon name="play" size={30} />
        </span>
      </Pressable>
    </div>
  );
}

/** What lies over a video: the row of controls at the top and, while it is paused, the large play button. */
export function VideoControls(props: VideoControlsProps) {
  // While playing, the large button is taken out of the tree and not just made invisible, so it
  // can't catch a tap meant for the picture.
  const playing = useStore(props.player.state, (state) => state.playing);
  return (
    <>
      <VideoRow {...props} />
      {!playing && <VideoTransport onPlay={() => toggleVideo(props.player)} />}
    </>
  );
}
