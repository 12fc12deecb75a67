/*
 * Runs call control against recorded driver commands and compares the lines and return codes with
 * the expected ones. A test steers streams, audio modes, tones and device parameters through the
 * shared ccu object, then reads the commands with Recorded(), which also empties the record. A
 * bare Recorded() therefore drops the commands of the preparation, and an empty result proves that
 * a call wrote nothing. State that the driver lines do not show is read back through getters such
 * as GetDeviceParm and QueryTuning.
 */
#include <gmock/gmock.h>
#include <atomic>
#include <thread>
#include "Devices/AudioModes.h"
#include "Peer.h"
#include "Recorded.h"
#include "Streams/CallControl.h"
#include "Streams/StreamElements.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {
// Values for FillConnectionMode. A stream that is only receiving still counts as one to be heard,
// as the test of music on hold shows.
constexpr int kInactive = 3, kReceiveOnly = 2, kBothWays = 0;

// Each test begins with streams 0, 1 and 2 created as inactive, stream 0 started, and an empty
// record.
class CallControl : public testing::Test {
protected:
    CallControl()
    {
        // The tests name streams by number, so the ids have to come out as 0, 1 and 2 in this
        // order.
        for (int i = 0; i < 3; ++i) {
            int id;
            EXPECT_EQ(ccu.StreamCreate(id, Parm(kInactive)), 0);
            EXPECT_EQ(id, i);
        }
        // Gives the devices a stream to be linked to: the test of the audio modes expects stream 0
        // in the commands for each device.
        ccu.StreamStart(0, Parm(kInactive));
        Recorded();
    }
    // Starts from the defaults, so that tests differ only in the connection mode unless they
    // change more themselves.
    stream_parm Parm(int mode)
    {
        stream_parm parm;
        ccu.FillDefault(parm);
        ccu.FillConnectionMode(parm, mode);
        return parm;
    }
    // Reads one field, chosen by a pointer to member, from what call control reports for the
    // device.
    int Parameter(int device, int32_t device_parm::*field)
    {
        device_parm parm;
        EXPECT_EQ(ccu.GetDeviceParm(device, parm), 0);
        return parm.*field;
    }

    // Stands for the volume table. The transmit gain is twice the receive gain, so a mix-up of the
    // two shows: level 5 gives rxGain 5 and txGain 10. Levels from 16 on are refused.
    static bool Volume(int, int level, VolumeGains& gains)
    {
        gains = {level, 2 * level};
        return level < 16;
    }

    // Initialized before the constructor's body, which already creates streams with it.
    CCallControl ccu{{[] { return 0; }, Volume, nullptr}};
};
}

TEST_F(CallControl, Moves_the_call_to_the_device_of_the_audio_mode)
{
    // Neighbouring rows must differ in mode, since setting the same mode again writes nothing. The
    // last row has to use device 2, because the check after the loop expects the link of device 2
    // to go.
    const struct { int mode, device; const char* bind; } modes[] = {
        {IPP_HANDSET, 0, "1"}, {IPP_HEADSET, 1, "1"}, {IPP_BLUETOOTH, 1, "1"}, {IPP_GROUP_HANDSET, 2, "1"},
        {IPP_GROUP_HEADSET, 2, "1"}, {IPP_GROUP_BOTH, 1, "1"}, {IPP_HANDSFREE, 2, "1"}};
    for (const auto& mode : modes) {
        EXPECT_EQ(ccu.SetMode(mode.mode), 0);
        const std::string device = std::to_string(mode.device);
        // The expected lines may come in any order and among others. In the 08 line the device is
        // followed by the stream, here 0.
        EXPECT_THAT(Recorded(), testing::IsSupersetOf({"ept0 01 " + device + " 24 " + mode.bind,
                                                    "ept0 01 " + device + " 13 0", "ept0 08 " + device + " 0"}));
        EXPECT_EQ(ccu.GetMode(), mode.mode);
        EXPECT_EQ(ccu.SetMode(mode.mode), 0);
        EXPECT_THAT(Recorded(), IsEmpty());
    }
    EXPECT_EQ(ccu.SetMode(8), -22);
    // Leaving all modes takes stream 0 off device 2, which the last row had selected.
    EXPECT_EQ(ccu.SetMode(IPP_NONE), 0);
    EXPECT_THAT(Recorded(), Contains("ept0 09 2 0"));
}

// Muting belongs to the call and not to one device: it is set on the handset and has to hold on
// the hands-free device.
TEST_F(CallControl, Stays_muted_when_the_device_changes)
{
    ccu.SetMode(IPP_HANDSET);
    ccu.AecMute(true);
    ccu.SetMode(IPP_HANDSFREE);
    // The field works the other way round from its name: 0 while muted, 1 after AecMute(false).
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::mute), 0);
    ccu.SetVolume(3);
    ccu.AecMute(false);
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::mute), 1);
    // Level 3 was set while muted, and its transmit gain of 2 * 3 is in place after unmuting.
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::txGain), 6);
    Recorded();
    ccu.AecMute(false);
    EXPECT_THAT(Recorded(), IsEmpty());
}

// While TxGainMute is on, a new level reaches the receive gain alone. The transmit gain for level
// 5 is remembered and appears as 10 on unmuting, without another SetVolume.
TEST_F(CallControl, Keeps_the_microphone_muted_when_the_volume_changes)
{
    ccu.TxGainMute(true);
    ccu.SetVolume(5);
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::txGain), kGainMute);
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::rxGain), 5);
    ccu.TxGainMute(false);
    EXPECT_EQ(Parameter(DEVICE_HANDSFREE, &device_parm::txGain), 10);
}

TEST_F(CallControl, Connects_the_devices_to_the_active_call)
{
    // Stream 0 becomes a call on hold: first active in both directions, then inactive.
    ccu.StreamStart(0, Parm(kBothWays));
    ccu.StreamModify(0, Parm(kInactive));
    Recorded();
    ccu.StreamStart(1, Parm(kBothWays));
    // The device leaves stream 0 and goes to stream 1, the call started last.
    EXPECT_THAT(Recorded("ept0 0"), testing::IsSupersetOf({"ept0 09 2 0", "ept0 08 2 1"}));
    ccu.StreamStart(2, Parm(kBothWays));
    Recorded();
    ccu.StreamStop(2);
    // When the newest call stops, the device returns to the one started before it, here from 2 to
    // 1.
    EXPECT_THAT(Recorded(), testing::IsSupersetOf({"ept0 09 2 2", "ept0 08 2 1"}));
    ccu.StreamStop(1);
    // The record covers the stop of stream 1 and this change together; after both, device 2 has to
    // be linked to stream 0 again.
    ccu.StreamModify(0, Parm(kBothWays));
    EXPECT_THAT(Recorded(), Contains("ept0 08 2 0"));
}

TEST_F(CallControl, Music_on_hold_from_the_far_end_is_played)
{
    ccu.StreamStart(1, Parm(kBothWays));
    ccu.StreamModify(1, Parm(kReceiveOnly));
    Recorded();
    ccu.SetMode(IPP_HANDSET);
    // Stream 1 only receives, yet it moves to device 0 with the handset mode.
    EXPECT_THAT(Recorded(), Contains("ept0 08 0 1"));

    // Now the order is reversed: another call comes and goes while stream 1 is inactive, and the
    // link must return as soon as stream 1 receives again, without a change of mode.
    ccu.StreamModify(1, Parm(kInactive));
    ccu.StreamStart(2, Parm(kBothWays));
    ccu.StreamStop(2);
    Recorded();
    ccu.StreamModify(1, Parm(kReceiveOnly));
    EXPECT_THAT(Recorded(), Contains("ept0 08 0 1"));
}

TEST_F(CallControl, Removes_the_links_of_a_party_that_leaves_the_conference)
{
    // All three streams are linked in pairs, so each party has two links.
    for (int id : {0, 1, 2})
        ccu.StreamStart(id, Parm(kBothWays));
    for (const auto& [a, b] : {std::pair{0, 1}, {0, 2}, {1, 2}})
        EXPECT_EQ(ccu.Conference(a, b), 0);
    EXPECT_EQ(ccu.StreamStop(1), 0);            // not yet: it is still in the conference
    Recorded();
    // The order of the arguments matters. Split(0, 1) writes nothing, while Split(1, 0) removes
    // the links of stream 1 to both 0 and 2.
    ccu.Split(0, 1);
    EXPECT_THAT(Recorded(), IsEmpty());
    ccu.Split(1, 0);
    EXPECT_THAT(Recorded("ept0 0a"), ElementsAre("ept0 0a 1 0 3 0 0", "ept0 0a 1 2 3 0 0"));
    // Only the link between 2 and 0 is left, so one line is expected.
    ccu.Split(2, 0);
    EXPECT_THAT(Recorded("ept0 0a"), ElementsAre("ept0 0a 2 0 3 0 0"));
    EXPECT_EQ(ccu.StreamStop(0), 0);
    EXPECT_THAT(Recorded(), Contains("ept0 06 0 0 20 3"));
    EXPECT_EQ(ccu.Conference(0, 4), -22);
}

TEST_F(CallControl, Plays_tones_to_the_user_and_to_the_far_end)
{
    // These values lie outside the ranges: tone 18 and digit 31 are accepted below, 17 and 32 are
    // not.
    EXPECT_EQ(ccu.PlayTone(17, true, -1), -22);
    EXPECT_EQ(ccu.PlayTone(82, true, -1), -22);
    EXPECT_EQ(ccu.PlayDigit(15, true), -22);
    EXPECT_EQ(ccu.PlayDigit(32, true), -22);
    EXPECT_EQ(ccu.PlayTone(18, false, -1), 0);
    EXPECT_THAT(Recorded(), IsEmpty());         // there is no call yet
    ccu.StreamStart(0, Parm(kBothWays));
    ccu.StreamStart(1, Parm(kBothWays));
    Recorded();
    ccu.PlayTone(18, true, -1);
    ccu.PlayDigit(26, false);                   // "A"
    ccu.StopTone(true);
    // After 0b come the stream, the tone, the side and the duration. PlayTone(18, true, -1) gives
    // "1 18 0 -1": stream 1 was started last, and true becomes side 0. A digit is translated, here
    // 26 to 14, and lasts 100 until ConfigDtmf changes that. Stopping is written as tone 0.
    EXPECT_THAT(Recorded(), ElementsAre("ept0 0b 1 18 0 -1", "ept0 0b 1 14 1 100", "ept0 0b 1 0 0 -1"));
    ccu.Conference(0, 1);
    ccu.ConfigDtmf(0, 150);
    ccu.PlayDigit(31, false);                   // "#"
    // In a conference the digit goes to both streams, with the duration of 150 just configured.
    EXPECT_THAT(Recorded("ept0 0b"), ElementsAre("ept0 0b 0 13 1 150", "ept0 0b 1 13 1 150"));
}

TEST_F(CallControl, Limits_gains_to_the_range_of_the_device)
{
    // Values are limited to -120 and 30, but -1000 must get through unchanged.
    const struct { int given, written; } gains[] = {{-1000, -1000}, {-121, -120}, {31, 30}, {7, 7}};
    for (const auto& gain : gains) {
        device_parm parm{};
        parm.rxGain = parm.txGain = gain.given;
        EXPECT_EQ(ccu.SetDeviceParm(DEVICE_HEADSET, DEVICE_GAINS, parm), 0);
        EXPECT_EQ(Parameter(DEVICE_HEADSET, &device_parm::txGain), gain.written);
    }
    device_parm parm{};
    parm.cng = 3;
    EXPECT_EQ(ccu.SetDeviceParm(DEVICE_HEADSET, DEVICE_CNG, parm), -22);
    EXPECT_EQ(ccu.SetDeviceParm(3, DEVICE_CNG, {}), -22);
    Recorded();
    ccu.SetHighPass(true);                      // not for hands-free
    EXPECT_THAT(Recorded(), IsEmpty());
}

// Both setters take the values, their count and the first register. The mode given to QueryTuning
// selects the set that is read: hands-free for SetSbaec, headset for SetHaec.
TEST_F(CallControl, Writes_only_the_given_echo_canceller_registers)
{
    constexpr int kTailLength = 169, kGroup = 24;
    const std::vector<int32_t> all(kGroup, 5), some = {1, 2, 3};
    EXPECT_EQ(ccu.SetSbaec(all.data(), kGroup, kTailLength), 0);
    EXPECT_EQ(ccu.SetSbaec(some.data(), some.size(), kTailLength), 0);
    std::vector<int32_t> read(4);
    EXPECT_EQ(ccu.QueryTuning(read.data(), read.size(), kTailLength, IPP_HANDSFREE), 0);
    // The second write covers three registers, so the fourth still holds the 5 of the first write.
    EXPECT_THAT(read, ElementsAre(1, 2, 3, 5));

    const int32_t volume = -7;                  // the driver stores it in units of 1/256
    EXPECT_EQ(ccu.SetHaec(&volume, 1, 2), 0);
    EXPECT_EQ(ccu.QueryTuning(read.data(), 1, 2, IPP_HEADSET), 0);
    EXPECT_EQ(read[0], -7);

    const std::vector<int32_t> most(932);
    EXPECT_EQ(ccu.SetSbaec(most.data(), 932, 0), 0);
    // The count alone is small, but 920 + 13 = 933 passes the 932 registers that the line above
    // fills exactly.
    EXPECT_EQ(ccu.SetSbaec(most.data(), 13, 920), -22);
    EXPECT_EQ(ccu.SetHaec(most.data(), 17, 1), -22);
    EXPECT_EQ(ccu.QueryTuning(read.data(), 1, 0, IPP_NONE), -22);
}

TEST_F(CallControl, Refuses_parameters_that_the_endpoint_does_not_support)
{
    stream_parm parm = Parm(kBothWays);
    EXPECT_EQ(ccu.FillCodec(parm, -1, 0), -22);
    EXPECT_EQ(ccu.FillDtmfPayload(parm, 257, true, true), -22);
    for (const int element :
         std::initializer_list<int>{ELEMENT_PLC, ELEMENT_AJC, ELEMENT_EGRESS, ELEMENT_NETWORK, 18, -1}) {
        const int32_t value = 0;
        EXPECT_EQ(SetElement(parm, element, &value), -1) << element;
    }
    EXPECT_EQ(ccu.GetElement(0, ELEMENT_CNG, &parm.cng), -1);
    EXPECT_EQ(ccu.GetElement(0, ELEMENT_PACKET_TIME, &parm.packetTime), 0);
    EXPECT_EQ(parm.packetTime, 20);
    // FillCodec itself accepts 76. The refusal comes from the calls that would use it for a
    // stream, and it must come from each of them.
    EXPECT_EQ(ccu.FillCodec(parm, 76, 0), 0);
    int id;
    EXPECT_EQ(ccu.StreamCreate(id, parm), -22);
    EXPECT_EQ(ccu.StreamStart(0, parm), -22);
    EXPECT_EQ(ccu.StreamModify(0, parm), -22);
    EXPECT_EQ(ccu.StreamModify(4, Parm(kBothWays)), -22);
    EXPECT_EQ(ccu.StreamStop(5), -22);
}

TEST_F(CallControl, Plays_one_ring_at_a_time_on_a_stream_without_a_call)
{
    EXPECT_EQ(ccu.RingWrite("", 0, 8000), -14);
    // Stream 0 is already started and so cannot carry a ring; stream 1 is merely created and can.
    // The later attempt with stream 2 fails because a ring exists.
    EXPECT_EQ(ccu.RingCreate(0, 0, 0, 20), -14);
    EXPECT_EQ(ccu.RingCreate(4, 0, 0, 20), -14);
    EXPECT_EQ(ccu.RingCreate(1, 0, 0, 20), 0);
    EXPECT_EQ(ccu.RingCreate(2, 0, 0, 20), -14);
    // An RTP packet of 172 bytes: 12 of header and 160 of sound. The length 4 is needed because
    // the literal contains zero bytes, where a C string would end.
    const std::string packet = std::string("\x80\0\0\1", 4) + std::string(168, '\0');
    EXPECT_EQ(ccu.RingWrite(packet.data(), packet.size(), 8000), 0);
    Recorded();
    ccu.SetMode(IPP_HANDSET);
    EXPECT_THAT(Recorded(), Contains("ept0 08 0 1"));
    ccu.RingUnset();
    EXPECT_EQ(ccu.RingWrite(packet.data(), packet.size(), 8000), -14);
}

TEST_F(CallControl, A_ring_goes_on_when_the_audio_mode_changes)
{
    ASSERT_EQ(ccu.RingCreate(1, 0, 0, 20), 0);
    std::atomic<int> heard{0};
    std::atomic<bool> isEnding{false};
    std::thread player([&] {
        const std::string packet = std::string("\x80\0\0\1", 4) + std::string(168, '\0');
        // Counts the packets that were accepted; refused ones while the mode is IPP_NONE do no
        // harm.
        while (!isEnding)
            heard += ccu.RingWrite(packet.data(), packet.size(), 8000) == 0;
    });
    for (int mode = IPP_HANDSFREE; mode <= IPP_GROUP_BOTH; ++mode) {
        ccu.SetMode(IPP_NONE);
        ccu.SetMode(mode);
        // Taken after the mode is set, so the count can grow only through packets accepted from
        // here on.
        const int before = heard;
        // Must not be an ASSERT: returning early would destroy a thread that was not joined, which
        // terminates the process.
        EXPECT_TRUE(Eventually([&] { return heard > before; }));
    }
    isEnding = true;
    ccu.RingUnset();
    // The thread refers to local variables, so it has to end before they go out of scope.
    player.join();
}

TEST(StreamStack, Holds_at_most_six_streams)
{
    CStreamStack stack;
    EXPECT_EQ(stack.Pop(), -1);
    for (int id = 0; id < 6; ++id)
        EXPECT_TRUE(stack.Push(id));
    EXPECT_FALSE(stack.Push(6));
    // Removing 5 makes 4 the top, which ReplaceTop returns while putting 7 in its place.
    stack.Remove(5);
    EXPECT_EQ(stack.ReplaceTop(7), 4);
    EXPECT_EQ(stack.Pop(), 7);
    EXPECT_FALSE(stack.Contains(4));
}
