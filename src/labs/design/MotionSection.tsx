/*
 * Plays the design system's motions on demand: entrances, a list that changes its order, and a
 * block that grows. Each sample keeps its own state, and its trigger changes that state to start
 * the motion. The entrances and the growth are told whether reduced motion is on.
 */
import { useState } from "react";
import { EnterView } from "@/design/motion/EnterView";
import { GlideRow } from "@/design/motion/GlideRow";
import { animateGrowth, layoutMotionRef } from "@/design/motion/layoutMotion";
import { useListGlide } from "@/design/motion/useListGlide";
import { useSendEntry } from "@/design/motion/useSendEntry";
import { useReduceMotion } from "@/design/useReduceMotion";
import { Row, Section } from "./Section";
import styles from "./samples.module.css";
import { Trigger } from "./Trigger";

const VARIANTS = ["rise", "glass", "fade"] as const;

/**
 * The hook may return null, which `style` doesn't accept, so null becomes undefined.
 */
function SentMessage({ createdAt }: { createdAt: number }) {
  return (
    <div className={styles.bubble} style={useSendEntry(createdAt, true, true, null) ?? undefined}>
      Sent
    </div>
  );
}

function Entrances() {
  const reduceMotion = useReduceMotion();
  // One timestamp drives all the entrances. It is the replay key of the `EnterView`s, and for the
  // sent message both its creation time and its React key, so a press mounts that message anew.
  const [playedAt, setPlayedAt] = useState(0);
  return (
    <Row caption="Entrances">
      <Trigger onPress={() => setPlayedAt(Date.now())}>Play</Trigger>
      {VARIANTS.map((variant, index) => (
        <EnterView
          key={variant}
          variant={variant}
          index={index}
          replayKey={playedAt}
          reduceMotion={reduceMotion}
        >
          {variant}
        </EnterView>
      ))}
      <SentMessage key={playedAt} createdAt={playedAt} />
    </Row>
  );
}

function GlidingList() {
  const [ids, setIds] = useState(["Garden", "Reading", "Travel"]);
  // The hook receives the current order and hands back a shift per id, while the rows report their
  // heights to it. Rows are keyed by id, so reversing moves the existing rows instead of rewriting
  // their text; a row without a shift gets 0.
  const { shifts, reportHeight } = useListGlide(ids);
  return (
    <Row caption="List glide">
      <Trigger onPress={() => setIds(ids.toReversed())}>Reverse</Trigger>
      <div className={styles.column}>
        {ids.map((id) => (
          <GlideRow key={id} id={id} shift={shifts.get(id) ?? 0} onHeight={reportHeight}>
            <div className={styles.line}>{id}</div>
          </GlideRow>
        ))}
      </div>
    </Row>
  );
}

function Growth() {
  const reduceMotion = useReduceMotion();
  const [unfolded, setUnfolded] = useState(false);
  const toggle = () => {
    // Runs before the state changes, while the paragraph is still at its old height; React renders
    // the new text afterwards. Unfolding goes from one sentence to eight and pushes the row below
    // down.
    animateGrowth(reduceMotion);
    setUnfolded(!unfolded);
  };
  return (
    <Row caption="Growth">
      <Trigger onPress={toggle}>{unfolded ? "Fold" : "Unfold"}</Trigger>
      <div ref={layoutMotionRef} className={styles.column}>
        <p className={styles.line}>{"A thought that runs on. ".repeat(unfolded ? 8 : 1)}</p>
        <p className={styles.line}>The row below</p>
      </div>
    </Row>
  );
}

export function MotionSection() {
  return (
    <Section title="Motion">
      <Entrances />
      <GlidingList />
      <Growth />
    </Section>
  );
}
